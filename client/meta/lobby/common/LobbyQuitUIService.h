#pragma once
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "core/time/TimeSource.h"
#include "platform/injection/Lifecycle.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn {
class ScreenDispatcher;
struct LobbyDisposedNotification;
}  // namespace zarn

namespace zarn::lobby {

class LobbyCommonMessagesHandler;
class LobbyRepository;

/// The one way out of a lobby. Each ends on the main screen, whose opening closes that of the lobby.
class LobbyQuitUIService final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit LobbyQuitUIService(Needs needs);
    void Initialize() override;

    /// Asks the player first. It runs on its own, and ends when the player leaves the lobby otherwise.
    void QuitLobbyWithDialogAsync(int lobbyId, CancellationToken token);
    /// Asks him, too, and says whether he has left.
    Task<bool> AskAndQuitAsync(int lobbyId, CancellationToken token);
    /// Says whether the player is in no lobby now. Who is called into battle at that moment still is.
    Task<bool> QuitLobbyIfActiveAsync(CancellationToken token);
    /// Ends on the main screen, or where the player has been told of a refusal. A lobby whose matching has
    /// begun is not left.
    Task<> QuitAndCloseLobbyAsync(int lobbyId, CancellationToken token);
    /// The notice is for who has left.
    Task<> QuitLobbyWithNotificationAsync(int lobbyId, CancellationToken token,
                                          std::optional<LocalizationStringIds> notification);
    /// Without going anywhere. Throws ServerNotConfirmedException.
    Task<> QuitLobbyAsync(int lobbyId, CancellationToken token);
    /// The server knows the lobby no more. The text, if any, is for the log.
    void ForceQuitLobby(std::string_view errorText = {});

    static LocalizationStringIds GetQuitLobbyLocalizationStringId(LobbyTypeEnum lobbyType, bool isLeader);

 private:
    Task<> GoHome() const;
    /// It is still the player's lobby, and he is told so. Called where the failure is caught.
    void OnNotLeft(int lobbyId) const;
    void OnLobbyDisposed(const LobbyDisposedNotification& news);
    /// The leader's client has closed the team, as this one is about to.
    bool WasNotReadyInTime(const LobbyDisposedNotification& news) const;

    const Needs m;
    const AnswerStatusErrorHandler m_lobbyDisposeAnswerStatusErrorHandler;
    Period m_inLobby;
};

}  // namespace zarn::lobby
