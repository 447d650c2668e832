#pragma once
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/screen/LobbySeats.h"
#include "client/texts/Localizators.h"

namespace zarn {
class ITimeSource;
class MatchingActionsBlocker;
class RichHintUIService;
class TimerVisualizer;
struct GoToBattleNotification;
namespace view {
class GoToBattleNotificationReactor;
class MatchingService;
class MatchingStateModel;
}  // namespace view
}  // namespace zarn

namespace zarn::lobby {

class LobbyGoToBattleService;
class LobbyRequestGuard;
class MapSelectionRepository;
class MapSelectionUIService;
class MatchingIntervalsRepository;
class ModeSelectionRepository;
class ModeSelectionWindowUIService;

/// A lobby whose leader says what is played, and takes everybody into a training.
class CustomLobbyController final : public IInitializable, public ILocalizable, public DisposableWithCts {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<LobbyScreenView> View;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbySlotsRepository> Slots;
        std::shared_ptr<LobbySpectatorsRepository> Spectators;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyRequestGuard> Guard;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<LobbyGoToBattleService> GoToBattle;
        std::shared_ptr<ModeSelectionRepository> Modes;
        std::shared_ptr<ModeSelectionWindowUIService> ModeSelection;
        std::shared_ptr<MapSelectionRepository> Maps;
        std::shared_ptr<MapSelectionUIService> MapSelection;
        std::shared_ptr<net::IServerMessagesService> Server;
        std::shared_ptr<view::GoToBattleNotificationReactor> Reactor;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit CustomLobbyController(Needs needs) : m(std::move(needs)), m_view(*m.View->CustomLobbyScreen) {}
    void Initialize() override;
    void Localize() override;

 private:
    void OnLobbyEntered(const Lobby& lobby);
    void OnCanGoToBattleStateChanged(LobbyCanGoToBattleStatus status) const;
    Task<> OnGoToBattleClickAsync(CancellationToken token);
    void HandleGoToBattleNotification(const GoToBattleNotification& notification) const;

    void SetPrivacy(LobbyPrivacyEnum privacy) const;
    void SetMode(ModeInfo mode) const;
    void SetMap(const Ref<MissionDescription>& mission);
    Task<> ChangePrivacy(CancellationToken token);
    Task<> ChangeMode(CancellationToken token);
    Task<> ChangeMap(CancellationToken token);
    void WatchSpectators();

    const Needs m;
    const LobbyCustomScreenView& m_view;
    Ref<MissionDescription> m_mission;  // none for any
    Period m_inLobby;
};

/// A team, which queues together shortly before the teams of its mode are matched.
class RankedLobbyController final : public IInitializable, public ILocalizable, public DisposableWithCts {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<LobbyScreenView> View;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbySlotsRepository> Slots;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<LobbyGoToBattleService> GoToBattle;
        std::shared_ptr<RankedScreenEnterBattleStateModel> EnterBattle;
        std::shared_ptr<MatchingIntervalsRepository> Intervals;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<view::MatchingStateModel> MatchingState;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit RankedLobbyController(Needs needs) : m(std::move(needs)), m_view(*m.View->RankedLobbyScreen) {}
    void Initialize() override;
    void Localize() override;

 private:
    void OnLobbyEntered(const Lobby& lobby);
    void ConfigureGoToBattleButton() const;
    void UpdateStatusText() const;
    Task<> OnGoToBattleClickAsync(CancellationToken token);
    Task<> WaitForMatchingAsync(CancellationToken token);
    /// None where there is no next moment at which the teams of the mode are matched.
    std::optional<DateTime> CountDownToNextMatching(const CancellationToken& token) const;
    /// Such a moment has passed, and the leader was not ready. A team that was stays for the next one: its
    /// battle has fallen through.
    Task<> CloseWhenOverstayed(CancellationToken token);
    Task<> CloseAsync();
    ModeInfo Mode() const { return {MultiplayerMissionTypeEnum::PVP, m.Lobby->PlayersConfig}; }

    const Needs m;
    const RankedScreenView& m_view;
    DateTime m_readyUntil;  // when the last wait for a battle ended
    Period m_inLobby;
};

}  // namespace zarn::lobby
