/*
 * Loads the clan list page by page and announces each change. A first-page request and Clear both
 * raise m_version, and LoadPage discards an answer whose version is no longer current, so pages of
 * two lists never mix.
 */
#include "client/meta/clans/ClanListService.h"

#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/clans/ClanMessages.h"

namespace zarn::clans {

/// Absent where the list has become another one meanwhile.
Task<std::optional<ClanListService::Clans>> ClanListService::LoadPage(int lastClanId,
                                                                      CancellationToken token) {
    const int version = m_version;
    const auto request = New<ClanListRequest>();
    request->LastClanId = lastClanId;
    request->OnlyLanguageClan = m_onlyPlayerLanguage;
    m_isLoading = true;
    // Runs on every way out, also when the request throws. An outdated request must leave the flag
    // alone, as it may now belong to a newer one.
    const Subscription loading([this, version] {
        if (version == m_version) m_isLoading = false;
    });
    const auto answer = co_await m_requests->Ask(request, std::move(token));
    if (version != m_version) co_return std::nullopt;
    // Only an empty page marks the end; a short one does not.
    m_isComplete = answer->PublicClans.IsEmpty();
    co_return ClientPublicClanUtils::ConvertToClientPublicClanList(answer->PublicClans);
}

Task<> ClanListService::RequestClansFirstPageAsync(CancellationToken token, bool onlyPlayerLanguageClan) {
    constexpr int kFirstPage = 0;
    ++m_version;
    m_onlyPlayerLanguage = onlyPlayerLanguageClan;
    std::optional<Clans> clans = co_await LoadPage(kFirstPage, std::move(token));
    if (!clans) co_return;
    m_clans = std::move(*clans);
    OnClansReset.Raise();
}

Task<> ClanListService::RequestNewClanPageAsync(CancellationToken token) {
    if (m_clans.empty() || m_isComplete || m_isLoading.Value()) co_return;
    // The last clan's id is the cursor: after ids 4, 9, 2 the request carries 2.
    const std::optional<Clans> clans = co_await LoadPage(m_clans.back()->Id, std::move(token));
    if (!clans || clans->empty()) co_return;
    m_clans.insert(m_clans.end(), clans->begin(), clans->end());
    OnClansAdded.Raise(*clans);
}

void ClanListService::Clear() {
    ++m_version;
    m_isLoading = false;
    m_clans.clear();
}

}  // namespace zarn::clans
