#pragma once
#include "client/data/clans/ClientPublicClan.h"
#include "client/meta/clans/ClanRequests.h"

namespace zarn::clans {

/// The clans that the player looks through, a page after another and in the server's order.
class ClanListService {
 public:
    using Clans = std::vector<std::shared_ptr<ClientPublicClan>>;

    explicit ClanListService(std::shared_ptr<ClanRequests> requests) : m_requests(std::move(requests)) {}

    /// The list is another one.
    Event<> OnClansReset;
    /// These have come to its end.
    Event<const Clans&> OnClansAdded;

    const Clans& ClanList() const { return m_clans; }
    IReadOnlyReactiveProperty<bool>& IsLoading() const { return m_isLoading; }
    /// Of the list; it stays when that is cleared.
    bool OnlyPlayerLanguageFilter() const { return m_onlyPlayerLanguage; }
    /// Whether it is time for the next page when the player sees that one.
    bool IndexCloseToListEnd(int index) const { return index > std::ssize(m_clans) - kCloseToEnd; }

    /// Begins anew. Both throw what the request throws, and leave the list as it was.
    Task<> RequestClansFirstPageAsync(CancellationToken token, bool onlyPlayerLanguageClan);
    /// Does nothing at the end of the list, nor while another page is on its way.
    Task<> RequestNewClanPageAsync(CancellationToken token);
    void Clear();

 private:
    static constexpr int kCloseToEnd = 5;

    Task<std::optional<Clans>> LoadPage(int lastClanId, CancellationToken token);

    const std::shared_ptr<ClanRequests> m_requests;
    Clans m_clans;
    ReactiveProperty<bool> m_isLoading{false};
    bool m_onlyPlayerLanguage = false, m_isComplete = false;
    int m_version = 0;  // what comes for an earlier list is not taken
};

}  // namespace zarn::clans
