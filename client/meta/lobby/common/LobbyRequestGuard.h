#pragma once
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/tasks/Task.h"

namespace zarn::lobby {

class LobbyQuitUIService;
class LobbyRepository;

/// For a request of whose refusals only an unavailable server has words of its own.
AnswerStatusErrorHandler::ContentByAnswerStatus WhenUnavailable(LocalizationStringIds header,
                                                                std::uint16_t errorId);

/// What the player is told where a request about his lobby fails.
struct LobbyFailure {
    LocalizationStringIds Header;
    /// For any failure, and for a server that is not available.
    std::uint16_t ErrorId, UnavailableErrorId;
    /// Logged where the server knows the lobby no more.
    std::string_view GoneText = {};
    /// Logged where there was no answer. Without it that is for the caller to handle.
    std::string_view NoAnswerText = {};
    /// Refusals with words of their own.
    AnswerStatusErrorHandler::ContentByAnswerStatus Reasons = {};
    /// Refusals whose reason the player sees on the screen.
    std::vector<int> Untold = {};
    /// Logged where the server has refused.
    std::string_view RefusalText = {};
    /// What the log says besides the lobby.
    ParamsPairList Parameters = {};
};

/// Requests about the player's lobby go through this: it tells him of failures, and takes him out of a lobby
/// that is no more.
class LobbyRequestGuard {
 public:
    struct Needs {
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit LobbyRequestGuard(Needs needs) : m(std::move(needs)) {}

    /// Null where the server has not agreed.
    template <class Answer>
    Task<Ref<Answer>> Guarded(Task<Ref<Answer>> request, LobbyFailure failure) const {
        try {
            const Ref<Answer> answer = co_await std::move(request);
            MessageHelper::ThrowIfNotConfirmed(*answer);
            co_return answer;
        } catch (const ServerNotConfirmedException& refusal) {
            TellRefusal(refusal.Status(), failure);
        } catch (const std::exception&) {
            if (failure.NoAnswerText.empty()) throw;
            TellSilence(failure);
        }
        co_return nullptr;
    }

 private:
    // Called where the failure is caught.
    void TellRefusal(int status, const LobbyFailure& failure) const;
    void TellSilence(const LobbyFailure& failure) const;
    void Log(std::string_view text, const LobbyFailure& failure) const;

    const Needs m;
};

}  // namespace zarn::lobby
