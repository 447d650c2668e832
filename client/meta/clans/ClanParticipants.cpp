/*
 * Keeps the members of clans as finished rows in m_clans, by clan id. A load asks the server for
 * the members, fetches their online statuses, builds the rows and puts them into the clan's shared
 * ClanParticipantsData. A removal takes a row out of that same object, and both raise its event
 * for whoever holds it. Calls about the player's own clan first get its id from the player's clan
 * repository and then use the same paths.
 */
#include "client/meta/clans/ClanParticipants.h"

#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/meta/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/clans/ClanMessages.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::clans {
namespace {

int IdOf(const AccountItemDataPtr& row) { return row->PublicAccount->Id; }

}  // namespace

void ClanParticipantsService::Initialize() {
    // The handler captures this, so the subscription is bound to the service's own token.
    m.Messages->Subscribe<ClanLeaveNotification>(
        [this](ClanLeaveNotification& news) { RemovePlayerClanParticipantByAccountId(news.Account->Id); },
        Cts.Token());
}

Task<> ClanParticipantsService::UpdateClanParticipantsInModelAsync(int clanId, CancellationToken token) {
    const auto request = New<ClanParticipantsRequest>();
    request->ClanId = clanId;
    const auto answer = co_await m.Requests->Ask(request, token);
    Set<int> ids{Present};
    for (const Ref<ClanParticipant>& member : answer->Participants) ids.Add(member->Account->Id);
    const auto onlineStatuses = co_await m.OnlineStatuses->GetManyAsync(std::move(ids), token);
    std::vector<AccountItemDataPtr> members;
    for (const Ref<ClanParticipant>& member : answer->Participants)
        members.push_back(RowOf(*member, onlineStatuses));
    // The object is made once for a clan and then refilled. A new one for each load would leave a
    // table that holds the old pointer with stale rows and no events. Nothing is changed before
    // both answers are in, so a failed load keeps the former rows.
    if (!HasClanParticipants(clanId)) m_clans[clanId] = std::make_shared<ClanParticipantsData>();
    const auto data = m_clans.at(clanId);
    data->ClanParticipants = std::move(members);
    HVSafeInvoke([&data] { data->ClanParticipantsChanged.Raise(); });
}

AccountItemDataPtr ClanParticipantsService::RowOf(const ClanParticipant& member,
                                                  const Map<int, OnlineFriendsEnum>& onlineStatuses) const {
    AccountItemDataPtr row = m.Rows->GetItemData(member.Account);
    row->LastLogin = member.LastLogin;
    const OnlineFriendsEnum* const status = onlineStatuses.Find(member.Account->Id);
    if (!status)
        HVLogger::Error(
            "[ClanParticipantsService]::ConvertClanParticipantsToUIAccountItemData::Can't find online status "
            "for account",
            {{CEParamNameI::AccountId, member.Account->Id}});
    // A member without a status is logged and then counts as offline, so the row shows the last
    // login instead.
    row->OnlineStatus = status ? *status : OnlineFriendsEnum::OFFLINE;
    return row;
}

std::shared_ptr<ClanParticipantsData> ClanParticipantsService::GetClanParticipantsByClanId(int clanId) const {
    const auto found = m_clans.find(clanId);
    if (found == m_clans.end())
        throw HVException("Can't find participants for clan", {{CEParamNameI::ClanId, clanId}});
    return found->second;
}

Set<int> ClanParticipantsService::GetClanParticipantsIds(int clanId) const {
    Set<int> ids{Present};
    // A clan that is not loaded gives the same empty set as one without members;
    // HasClanParticipants tells them apart.
    if (!HasClanParticipants(clanId)) return ids;
    for (const AccountItemDataPtr& row : m_clans.at(clanId)->ClanParticipants) ids.Add(IdOf(row));
    return ids;
}

void ClanParticipantsService::RemoveClanParticipantByAccountId(int clanId, int accountId) {
    // Comes before the check, because a cached profile can exist for a clan whose members were
    // never loaded.
    m.Accounts->ResetCache(accountId);  // its profile names the clan
    if (!HasClanParticipants(clanId)) return;
    const auto data = m_clans.at(clanId);
    // An unknown id erases nothing, yet the event is still raised.
    std::erase_if(data->ClanParticipants, [=](const auto& row) { return IdOf(row) == accountId; });
    HVSafeInvoke([&data] { data->ClanParticipantsChanged.Raise(); });
}

void ClanParticipantsService::RemovePlayerClanParticipantByAccountId(int accountId) {
    try {
        // Throws without a clan, before the amount is touched. The catch below keeps that from
        // reaching the message subscription that called.
        const int clanId = PlayerClanId();
        m.PlayerClan->ReduceParticipantsAmount(1);
        RemoveClanParticipantByAccountId(clanId, accountId);
    } catch (const std::exception&) {
        HVLogger::Exception("PlayerClanParticipantsService::RemovePlayerClanParticipantByAccountId:",
                            std::current_exception());
    }
}

Task<> ClanParticipantsService::ExcludeParticipantAsync(int accountId, CancellationToken token) {
    const auto request = New<ClanExcludeRequest>();
    request->AccountId = accountId;
    // The rows stay as they are; the caller removes the member after this has succeeded.
    co_await m.Requests->Ask(request, std::move(token));
}

Task<Set<int>> ClanParticipantsService::GetPlayerClanClanParticipants(CancellationToken token) {
    // Taken once before the wait, so that the load and the ids returned concern the same clan even
    // if the player's clan changes meanwhile.
    const int clanId = PlayerClanId();
    co_await UpdateClanParticipantsInModelAsync(clanId, std::move(token));
    co_return GetClanParticipantsIds(clanId);
}

Task<bool> ClanParticipantsService::IsChatUserInClan(int userId, CancellationToken token) {
    const int clanId = PlayerClanId();
    // Rows already loaded answer without a request, whereas GetPlayerClanClanParticipants loads
    // them each time.
    if (!HasClanParticipants(clanId)) co_await UpdateClanParticipantsInModelAsync(clanId, std::move(token));
    co_return GetClanParticipantsIds(clanId).Contains(userId);
}

int ClanParticipantsService::PlayerClanId() const {
    const auto clan = m.PlayerClan->GetClientPlayerClan();
    if (!clan) throw HVException("The player has no clan");
    return clan->Id;
}

}  // namespace zarn::clans
