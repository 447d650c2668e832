#pragma once
#include "client/data/clans/ClanParticipantsService.h"
#include "client/gui/players/AccountViewData.h"
#include "client/gui/players/AccountsSorting.h"
#include "client/meta/clans/ClanRequests.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {
class AccountsCacheRepository;
class AccountsDataFactory;
class AccountsOnlineStatusesRepository;
class PersistentPlayerClanRepository;
struct ClanParticipant;
}  // namespace zarn

namespace zarn::clans {

/// The members of a clan, as rows.
struct ClanParticipantsData {
    std::vector<AccountItemDataPtr> ClanParticipants;
    /// Somebody has gone, or all were loaded anew.
    Event<> ClanParticipantsChanged;
};

/// The members of the clans that have been looked at in this scene.
class ClanParticipantsService final : public IClanParticipantsService,
                                      public IInitializable,
                                      public DisposableWithCts {
 public:
    using Interfaces = Types<IClanParticipantsService>;
    struct Needs {
        std::shared_ptr<ClanRequests> Requests;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsOnlineStatusesRepository> OnlineStatuses;
        std::shared_ptr<AccountsDataFactory> Rows;
        std::shared_ptr<PersistentPlayerClanRepository> PlayerClan;
    };

    explicit ClanParticipantsService(Needs needs) : m(std::move(needs)) {}
    /// From then on it follows who leaves the player's clan.
    void Initialize() override;

    /// Loads the members anew. Whoever follows them hears of it.
    Task<> UpdateClanParticipantsInModelAsync(int clanId, CancellationToken token);
    bool HasClanParticipants(int clanId) const { return m_clans.contains(clanId); }
    /// Throws HVException for a clan that has not been loaded.
    std::shared_ptr<ClanParticipantsData> GetClanParticipantsByClanId(int clanId) const;
    /// Empty for such a clan.
    Set<int> GetClanParticipantsIds(int clanId) const;
    void RemoveClanParticipantByAccountId(int clanId, int accountId);

    /// At the server alone. Throws ServerNotConfirmedException.
    Task<> ExcludeParticipantAsync(int accountId, CancellationToken token);

    Task<Set<int>> GetPlayerClanClanParticipants(CancellationToken token) override;
    Task<bool> IsChatUserInClan(int userId, CancellationToken token) override;

 private:
    AccountItemDataPtr RowOf(const ClanParticipant& member,
                             const Map<int, OnlineFriendsEnum>& onlineStatuses) const;
    void RemovePlayerClanParticipantByAccountId(int accountId);
    int PlayerClanId() const;

    const Needs m;
    std::map<int, std::shared_ptr<ClanParticipantsData>> m_clans;
};

}  // namespace zarn::clans
