#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn {
class AccountsCacheRepository;
struct PublicAccount;
}  // namespace zarn

namespace zarn::lobby {

ENUM(LobbyCanGoToBattleStatus, Ok, NeedAtLeastTwoCommands, NeedFullTeam, InappropriateRating)

/// The seats of the lobby that the player is in, and who sits there.
class LobbySlotsRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Slots = List<Ref<LobbySlot>>;
    using Teams = std::vector<std::vector<Ref<LobbySlot>>>;
    using Accounts = Map<int, Ref<PublicAccount>>;

    explicit LobbySlotsRepository(std::shared_ptr<AccountsCacheRepository> accounts)
        : IAsyncDataSource({.Resettable = false}), m_accountsCacheRepository(std::move(accounts)) {}
    void Initialize() override { SetDataReady(); }

    /// For reading and observing only; none until a lobby is entered.
    ReactiveProperty<std::optional<Teams>>& LobbySlots() { return m_lobbySlots; }
    /// As the server has sent them.
    const Slots& LobbySlotsUnsorted() const { return m_lobbySlotsUnsorted; }
    ReactiveProperty<LobbyCanGoToBattleStatus> SlotsAnalysisCanGoToBattle;
    /// For a mode that asks only for two teams with anybody in them.
    void AnalyzeByCommandsConsistence(const Teams& teams);
    /// They arrive later than the seats.
    const Accounts& AccountsInSlotsCached() const { return m_accountsInSlotsCached; }

    /// Ends when the accounts are there, too.
    Task<> SetSlotsAsync(Slots slots, CancellationToken token);
    Task<> CacheAllAccountsInSlots(CancellationToken token);

    std::vector<int> GetAllAccountsIds() const;
    bool IsPlayerInLobbySlots(int accountId) const;

    /// Teams in the order in which they are met, each by the numbers of its seats.
    static Teams SortSlotsListByCommands(const Slots& slots);

 private:
    void DisposeInternal() override;

    const std::shared_ptr<AccountsCacheRepository> m_accountsCacheRepository;
    ReactiveProperty<std::optional<Teams>> m_lobbySlots;
    Slots m_lobbySlotsUnsorted{Present};
    Accounts m_accountsInSlotsCached;
};

}  // namespace zarn::lobby
