#pragma once
#include "client/data/ModeInfo.h"
#include "platform/reactive/Event.h"
#include "platform/tasks/Task.h"
#include "shared/protocol/lobby/LobbyMessages.h"

namespace zarn {
class ScreenDispatcher;
}

namespace zarn::lobby {

class LobbyCommonMessagesHandler;
class LobbyRequestGuard;
class MatchingIntervalsRepository;

/// Creates a lobby or a team and goes there.
class LobbyCreationService final {
 public:
    struct Needs {
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<MatchingIntervalsRepository> MatchingIntervals;
    };

    explicit LobbyCreationService(Needs needs) : m(std::move(needs)) {}

    /// Where the mode of a team has no battles now, the player is offered a reminder instead. Throws
    /// ServerNotConfirmedException.
    Task<> CreateLobbyAsync(LobbyTypeEnum lobbyType, MultiplayerMissionTypeEnum missionType,
                            MissionPlayersConfigEnum playersConfig, CancellationToken token);
    Event<> OnLobbyCreated;

 private:
    const Needs m;
};

/// Takes a lobby into its battle, or a team into the queue. A refusal is told to the player, and gives null.
class LobbyGoToBattleService final {
 public:
    struct Needs {
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyRequestGuard> Guard;
    };

    explicit LobbyGoToBattleService(Needs needs) : m(std::move(needs)) {}

    /// Throws HVException while another such request is under way.
    Task<Ref<LobbyJoinToBattleAnswer>> SendLobbyJoinToBattleRequestAndHandleErrorsAsync(
        int currentLobbyId, const List<Ref<LobbySlot>>& lobbySlots, CancellationToken token);
    Task<Ref<CancelLobbyJoinToBattleAnswer>> SendCancelLobbyJoinToBattleRequestAndHandleErrorsAsync(
        int currentLobbyId, CancellationToken token);

 private:
    const Needs m;
    bool m_isLobbyLoading = false;
};

}  // namespace zarn::lobby
