#pragma once
#include "client/data/ModeInfo.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn {
class IDialogWindowUIService;
namespace view {
class MatchingActionsBlocker;
}
}  // namespace zarn

namespace zarn::lobby {

class LobbyCommonMessagesHandler;
class LobbyCreationService;
class LobbyRepository;
class LobbyRequestGuard;
class MatchingIntervalsRepository;
class ModeSelectionWindowUIService;

/// Invites others into the player's lobby; who has none gets one first.
class LobbyInvitePlayerService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyCreationService> Creation;
        std::shared_ptr<LobbyRequestGuard> Guard;
        std::shared_ptr<ModeSelectionWindowUIService> ModeSelection;
        std::shared_ptr<MatchingIntervalsRepository> Intervals;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
    };

    explicit LobbyInvitePlayerService(Needs needs) : m(std::move(needs)) {}

    // Nobody can join a team that is ready, so it invites nobody.

    /// From a list beside the lobby. A refusal is told to the player.
    void Invite(int accountId);
    /// From the card of a player. Says whether the invitation is on its way.
    Task<bool> CreateIfNeededAndInviteToLobbyAsync(int accountId, LobbyTypeEnum lobbyType,
                                                   CancellationToken token);

 private:
    /// Tells the player why the guest does not come, and says whether he has been asked.
    Task<bool> InviteToLobbyAsync(int lobbyId, int accountId, CancellationToken token,
                                  std::string_view refusalText = {});
    Task<std::optional<ModeInfo>> GetModeInfo(LobbyTypeEnum lobbyType, CancellationToken token);
    Task<> CreateLobby(LobbyTypeEnum lobbyType, ModeInfo mode, CancellationToken token);

    const Needs m;
};

}  // namespace zarn::lobby
