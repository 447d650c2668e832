/*
 * Takes the player out of a lobby, by his own wish or because the server has closed it. A question
 * to the player leads through AskAndQuitAsync to QuitAndCloseLobbyAsync, and from there to
 * QuitLobbyAsync, which sends the request. The repository's CurrentLobbyId is shared state: it is
 * cleared before the request goes out and put back when the lobby turns out not to be left, so the
 * results are read from it. News of a disposed lobby comes in separately, and is passed over if
 * the id is already cleared.
 */
#include "client/meta/lobby/common/LobbyQuitUIService.h"

#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/net/messages/RequestRejects.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/lobby/LobbyNotifications.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

enum QuitErrorId : std::uint16_t { kServiceUnavailable = 9, kNotLeft = 10 };

// The bare names are dispose reasons, those with Ids are texts: LEADER_QUIT occurs as both.
AnswerStatusErrorHandler::ContentByAnswerStatus DialogsByReason() {
    using enum LobbyDisposeReasonEnum;
    const DialogWindowContent leaderQuit{Ids::LOBBY_HAS_BEEN_DISBANDED, Ids::LEADER_QUIT, {}};
    const auto on = [](LobbyDisposeReasonEnum reason) { return static_cast<std::uint16_t>(reason); };
    return {{on(LEADER_BECAME_OFFLINE), leaderQuit},
            {on(LEADER_QUIT), leaderQuit},
            {on(EXCLUDED), {Ids::YOU_HAVE_BEEN_KICKED_FROM_LOBBY, {}, {}}},
            {on(BATTLE_STARTED),
             {Ids::YOU_HAVE_BEEN_KICKED_FROM_LOBBY, Ids::YOU_WERE_IN_WAITING_QUEUE_WHEN_BATTLE_STARTED, {}}},
            {on(MATCHING_ENDED), {Ids::LOBBY_ENEMY_NOT_FOUND, Ids::TEAM_DISBANDED, {}}},
            {on(STATUS_SERVICE_UNAVAILABLE),
             {Ids::FAILED_TO_LEAVE_LOBBY, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, kServiceUnavailable}}};
}

void LogForcedQuit(std::string_view errorText) {
    HVLogger::Error("Force quit lobby due critical error", {{CEParamNameS::Text, errorText}});
}

}  // namespace

// The error handler takes Dialogs from m, as needs has been moved from by then. That works because
// m is declared before it in the class.
LobbyQuitUIService::LobbyQuitUIService(Needs needs)
    : m(std::move(needs)), m_lobbyDisposeAnswerStatusErrorHandler(m.Dialogs, DialogsByReason()) {}

void LobbyQuitUIService::Initialize() {
    Subscriptions += m.Lobby->IsInLobbyNow().Subscribe([this](bool isInLobby) {
        // Ended on either value, so that a question still open about the former lobby is
        // cancelled.
        m_inLobby.End();
        if (isInLobby) m_inLobby.BeginAnew();
    });
    m.Messages->SubscribeTo<LobbyDisposedNotification>(
        [this](LobbyDisposedNotification& news) { OnLobbyDisposed(news); }, Cts.Token());
}

LocalizationStringIds LobbyQuitUIService::GetQuitLobbyLocalizationStringId(LobbyTypeEnum lobbyType,
                                                                           bool isLeader) {
    if (lobbyType == LobbyTypeEnum::TEAM)
        return isLeader ? Ids::ARE_YOU_SURE_YOU_WANT_TO_QUIT_TEAM_LEADER
                        : Ids::ARE_YOU_SURE_YOU_WANT_TO_QUIT_TEAM;
    return isLeader ? Ids::ARE_YOU_SURE_YOU_WANT_TO_QUIT_LOBBY_LEADER
                    : Ids::ARE_YOU_SURE_YOU_WANT_TO_QUIT_LOBBY;
}

void LobbyQuitUIService::QuitLobbyWithDialogAsync(int lobbyId, CancellationToken token) {
    TaskUtils::HVForgetWithCancelling(AskAndQuitAsync(lobbyId, std::move(token)));
}

// Failures, the one thrown for a missing lobby among them, are logged and not passed on. The
// result is therefore read from the repository: it is also true when the lobby was disposed of
// while the question was open.
Task<bool> LobbyQuitUIService::AskAndQuitAsync(int lobbyId, CancellationToken token) {
    try {
        if (!m.Lobby->IsInLobbyNow().Value())
            throw HVException("You are not in lobby!", {{CEParamNameI::LobbyId, lobbyId}});
        const auto stay = CancellationTokenSource::LinkedTo({token, m_inLobby.Token()});
        const UIDialogWindowResult answer = co_await m.Dialogs->ShowConfirmationAsync(
            GetQuitLobbyLocalizationStringId(m.Lobby->LastLobbyType, m.Lobby->IsInLeaderMode), stay.Token());
        if (answer == UIDialogWindowResult::Ok) co_await QuitAndCloseLobbyAsync(lobbyId, stay.Token());
    } catch (const std::exception&) {
        HVLogger::Exception("LobbyQuitUIService.QuitLobbyWithDialogAsync::Exception during lobby quit",
                            std::current_exception());
    }
    co_return m.Lobby->CurrentLobbyId == LobbyRepository::kNoLobby;
}

Task<bool> LobbyQuitUIService::QuitLobbyIfActiveAsync(CancellationToken token) {
    if (!m.Lobby->IsInLobbyNow().Value()) co_return true;
    const auto end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    co_await QuitAndCloseLobbyAsync(m.Lobby->CurrentLobbyId, end.Token());
    co_return m.Lobby->CurrentLobbyId == LobbyRepository::kNoLobby;
}

// MATCHING_STARTED restores the id and stays, with no dialog. LOBBY_NOT_FOUND and
// STATUS_SERVICE_UNAVAILABLE go to the main screen, as after a quit. Other refusals and exceptions
// end in OnNotLeft.
Task<> LobbyQuitUIService::QuitAndCloseLobbyAsync(int lobbyId, CancellationToken token) {
    HVLogger::Debug("LobbyQuitUIService.QuitAndCloseLobbyAsync");
    bool isUnavailable = false;
    try {
        co_await QuitLobbyAsync(lobbyId, std::move(token));
    } catch (const ServerNotConfirmedException& refusal) {
        if (refusal.Status() == LobbyQuitAnswer::MATCHING_STARTED) {
            // It is still the player's lobby, and whatever comes next is about it.
            m.Lobby->CurrentLobbyId = lobbyId;
            co_return HVLogger::Info("Matching already started. Ignoring lobby quit attempt.");
        }
        // Kept for later: co_await is not allowed inside a catch block, so the way to the main
        // screen is taken after it, and the error is shown there.
        isUnavailable = refusal.Status() == LobbyQuitAnswer::STATUS_SERVICE_UNAVAILABLE;
        if (!isUnavailable && refusal.Status() != LobbyQuitAnswer::LOBBY_NOT_FOUND)
            co_return OnNotLeft(lobbyId);
        LogForcedQuit(isUnavailable ? "LobbyQuitAnswer.STATUS_SERVICE_UNAVAILABLE"
                                    : "LobbyQuitAnswer.LOBBY_NOT_FOUND");
    } catch (const std::exception&) {
        co_return OnNotLeft(lobbyId);
    }
    // Who enters another lobby next finds this one closed.
    co_await GoHome();
    if (isUnavailable)
        m.Dialogs->ShowError(Ids::FAILED_TO_LEAVE_LOBBY, DomainEnum::LOBBY, kServiceUnavailable);
}

// It takes no token, since the one from AskAndQuitAsync is cancelled once the lobby is left. A
// failure is only logged, so that QuitAndCloseLobbyAsync can still show its error.
Task<> LobbyQuitUIService::GoHome() const {
    try {
        co_await m.Screens->GoToAsync({LocationType::MainScreen});
    } catch (const std::exception&) {
        HVLogger::Exception("LobbyQuitUIService::The main screen does not open", std::current_exception());
    }
}

void LobbyQuitUIService::OnNotLeft(int lobbyId) const {
    m.Lobby->CurrentLobbyId = lobbyId;
    // Outside a catch block std::current_exception would be null, and the log would lose the
    // cause.
    HVLogger::Exception("LobbyQuitUIService.QuitAndCloseLobbyAsync: Can not quit lobby!",
                        std::current_exception());
    m.Dialogs->ShowError(Ids::FAILED_TO_LEAVE_LOBBY, DomainEnum::LOBBY, kNotLeft);
}

Task<> LobbyQuitUIService::QuitLobbyWithNotificationAsync(int lobbyId, CancellationToken token,
                                                          std::optional<LocalizationStringIds> notification) {
    co_await QuitAndCloseLobbyAsync(lobbyId, std::move(token));
    // Compared with this lobby and not with kNoLobby: whoever has entered lobby 8 by now has still
    // left lobby 7.
    const bool hasLeft = m.Lobby->CurrentLobbyId != lobbyId;
    if (hasLeft && notification) m.Dialogs->ShowMessage(*notification);
}

Task<> LobbyQuitUIService::QuitLobbyAsync(int lobbyId, CancellationToken token) {
    // So that the closing screen does not quit once more.
    m.Lobby->CurrentLobbyId = LobbyRepository::kNoLobby;
    // If this throws, the id stays cleared. The caller has to put it back where the lobby is still
    // the player's, as QuitAndCloseLobbyAsync does.
    co_await m.Messages->SendLobbyQuitRequestAsyncStrict(lobbyId, std::move(token));
}

// No request is sent, and the change of screen is not awaited.
void LobbyQuitUIService::ForceQuitLobby(std::string_view errorText) {
    if (!errorText.empty()) LogForcedQuit(errorText);
    m.Lobby->CurrentLobbyId = LobbyRepository::kNoLobby;
    m.Screens->GoTo({LocationType::MainScreen});
}

void LobbyQuitUIService::OnLobbyDisposed(const LobbyDisposedNotification& news) {
    // Who is leaving by himself at that moment needs no reason.
    const int lobbyId = std::exchange(m.Lobby->CurrentLobbyId, LobbyRepository::kNoLobby);
    if (!m.Lobby->IsInLobbyNow().Value() || lobbyId == LobbyRepository::kNoLobby) return;
    m.Screens->GoTo({LocationType::MainScreen});
    // Tested before the table, which would show this LEADER_QUIT as a lobby disbanded by its
    // leader.
    if (WasNotReadyInTime(news)) return m.Dialogs->ShowMessage(Ids::TEAM_WAS_DESTROYED_LEADER_WAS_NOT_READY);
    m_lobbyDisposeAnswerStatusErrorHandler.ShowDialogWindowByAnswerStatus(
        static_cast<std::uint16_t>(news.Reason), DomainEnum::LOBBY, Ids::FAILED_TO_LEAVE_LOBBY, kNotLeft);
}

// With TeamsMeet at 12:00:00, a leader's quit seen at 11:59:59.5 counts, since 12:00:00.5 is
// later; at 11:59:59 sharp it does not, as the sum is only equal. Without a TeamsMeet the answer
// is false, and that test has to stand before the dereference.
bool LobbyQuitUIService::WasNotReadyInTime(const LobbyDisposedNotification& news) const {
    // The clocks of two clients are never quite the same.
    constexpr TimeSpan kLastMoment = std::chrono::seconds(1);
    return news.Reason == LobbyDisposeReasonEnum::LEADER_QUIT &&
           m.Lobby->LastLobbyType == LobbyTypeEnum::TEAM && m.Lobby->TeamsMeet &&
           m.Time->GetDateTimeNow() + kLastMoment > *m.Lobby->TeamsMeet;
}

}  // namespace zarn::lobby
