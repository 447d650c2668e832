#pragma once
#include "client/gui/sides/BattleSideColorQueue.h"
#include "client/meta/lobby/common/LobbySlotsRepository.h"
#include "client/meta/lobby/screen/LobbyScreenView.h"
#include "core/tasks/Period.h"

namespace zarn {
class AccountDataSource;
class AccountsDataFactory;
class IDialogWindowUIService;
class IProfileShowDataService;
class PersistentSelectedFactionRepository;
struct ChangeLobbyPlayerFactionNotification;
}  // namespace zarn

namespace zarn::lobby {

class LobbyCommonMessagesHandler;
class LobbyRepository;
class LobbyRequestGuard;

/// Whether this client waits in the queue of teams.
struct RankedScreenEnterBattleStateModel {
    ReactiveProperty<bool> WaitingForBattleStart;
};

/// Who only watches the battle of the present lobby.
class LobbySpectatorsRepository final : public IAsyncDataSource,
                                        public IInitializable,
                                        public DisposableWithCts {
 public:
    LobbySpectatorsRepository(std::shared_ptr<LobbyRepository> lobby,
                              std::shared_ptr<LobbyCommonMessagesHandler> messages)
        : m_lobby(std::move(lobby)), m_messages(std::move(messages)) {}
    void Initialize() override;

    ReactiveProperty<std::vector<int>>& SpectatorsList() { return m_spectators; }
    bool IsAccountSpectator(int accountId) const {
        return std::ranges::count(m_spectators.Value(), accountId) > 0;
    }

 private:
    void SetSpectators(const List<Ref<SpectatorSlot>>& slots);

    const std::shared_ptr<LobbyRepository> m_lobby;
    const std::shared_ptr<LobbyCommonMessagesHandler> m_messages;
    ReactiveProperty<std::vector<int>> m_spectators;
};

/// Shows the seats, lets players take and leave them, and judges after each change whether the lobby can go
/// into battle.
class LobbySlotsController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyScreenView> View;
        std::shared_ptr<LobbySlotsRepository> Slots;
        std::shared_ptr<LobbySpectatorsRepository> Spectators;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyRequestGuard> Guard;
        std::shared_ptr<RankedScreenEnterBattleStateModel> EnterBattle;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsDataFactory> AccountsData;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        Optional<IProfileShowDataService> Profiles;
    };

    explicit LobbySlotsController(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    struct Seat {
        LobbySlotView& View;
        Ref<LobbySlot> Slot;
        const LobbyPlayerInfo* Player() const { return Slot->LobbyPlayerSlotInfo.get(); }
    };

    Task<> PublishSlots(LobbySlotsRepository::Slots slots, CancellationToken token);
    Task<> UpdateAllSlots(LobbySlotsRepository::Teams teams, CancellationToken token);
    void DrawTeams(const LobbySlotsRepository::Teams& teams);
    void DrawSeat(Seat seat, BattleSideColorQueue& colors);
    void ConfigureOwnElements(const Seat& seat) const;
    void OnFactionChanged(const ChangeLobbyPlayerFactionNotification& news);
    void SwitchFactionWithoutTeams() const;

    bool CanChangeSeats() const;
    Task<> LeaveSeat(int accountId);
    Task<> TakeSeat(int teamIndex, int slotIndex);

    void CheckSlotsForGoBattle();
    LobbyCanGoToBattleStatus JudgeTeam() const;
    /// None while the player's account is not known.
    std::optional<int> RatingOf(const LobbyPlayerInfo& player) const;

    const Needs m;
    std::vector<Seat> m_seats;  // as they are drawn
    LobbySlotsRepository::Accounts m_accounts;
    int m_leaderAccountId = 0;
    Period m_inLobby, m_publishing{m_inLobby}, m_drawing{m_inLobby}, m_buttons{m_inLobby};
};

}  // namespace zarn::lobby
