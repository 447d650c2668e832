/*
 * Sends invitations to other players, and first creates a lobby or team where the player is in
 * none. Invite serves a press of a button and does not wait for the result;
 * CreateIfNeededAndInviteToLobbyAsync chooses a mode, creates the lobby and then invites. Both end
 * in InviteToLobbyAsync, where refusals are told by the request guard. Between these steps the
 * lobby repository holds the state: whether there is a lobby now, and its id.
 */
#include "client/meta/lobby/invite/InvitePlayers.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/lobby/choice/ModeSelection.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/common/LobbyRequestGuard.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

constexpr Ids DIALOG_WINDOW_ERROR_HEADER = Ids::FAILED_TO_SEND_LOBBY_INVITE;

// Passed to the error dialogs, to tell a failed creation from a failed invitation and an
// unavailable server from other causes.
enum InviteErrorId : std::uint16_t {
    kLobbyNotCreated = 1,
    kCreatingUnavailable = 2,
    kInviteUnavailable = 5,
    kNotInvited = 6,
};

// These refusals come from the state of the guest or the lobby, so each shows its reason and
// leaves the third field, the error id, empty.
AnswerStatusErrorHandler::ContentByAnswerStatus InviteDialogs() {
    using Answer = InviteToLobbyAnswer;
    const auto because = [](Ids reason) {
        return DialogWindowContent{DIALOG_WINDOW_ERROR_HEADER, reason, {}};
    };
    return {{Answer::INVITE_OFFLINE, because(Ids::PLAYER_IS_OFFLINE)},
            {Answer::LOBBY_IS_FULL, because(Ids::LOBBY_IS_FULL)},
            {Answer::NOT_AVAILABLE_BY_PROGRESS, because(Ids::PLAYER_LEAGUE_IS_TOO_LOW)}};
}

}  // namespace

// The coroutine takes all it needs as parameters, which are copied into its frame. Captures would
// live in the lambda object, which is gone when Invite returns, while the request may still be
// running. The service itself is passed by reference, and its own token ends the request. The
// lobby id is read at the press, so a later change of lobby does not redirect the invitation.
void LobbyInvitePlayerService::Invite(int accountId) {
    if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
    const auto invite = [](auto& self, int lobbyId, int guest) -> Task<> {
        co_await self.InviteToLobbyAsync(
            lobbyId, guest, self.Cts.Token(),
            "LobbyInvitePlayerService.OnInviteToLobbyPressedAsync::Can not invite to lobby");
    };
    TaskUtils::HVForgetWithCancelling(invite(*this, m.Lobby->CurrentLobbyId, accountId));
}

// True only where the server has agreed. No NoAnswerText is given to the guard, so it rethrows
// when there is no answer; that is caught here, logged and turned into false, with no dialog.
Task<bool> LobbyInvitePlayerService::InviteToLobbyAsync(int lobbyId, int accountId, CancellationToken token,
                                                        std::string_view refusalText) {
    try {
        const auto answer = co_await m.Guard->Guarded(
            m.Messages->SendInviteToLobbyRequestAsync(lobbyId, accountId, std::move(token)),
            {.Header = DIALOG_WINDOW_ERROR_HEADER,
             .ErrorId = kNotInvited,
             .UnavailableErrorId = kInviteUnavailable,
             .GoneText = "InviteToLobbyAnswer.LOBBY_NOT_FOUND",
             .Reasons = InviteDialogs(),
             .RefusalText = refusalText,
             .Parameters = {{CEParamNameI::AccountId, accountId}}});
        co_return answer != nullptr;
    } catch (const std::exception&) {
        HVLogger::Exception("Can not send InviteToLobbyRequest",
                            {{CEParamNameI::AccountId, accountId}, {CEParamNameI::LobbyId, lobbyId}},
                            std::current_exception());
        co_return false;
    }
}

// The blocker is asked only where a lobby already exists. False means that nobody was invited: the
// mode was not chosen, no lobby came of it, the action is blocked, or the invitation itself
// failed.
Task<bool> LobbyInvitePlayerService::CreateIfNeededAndInviteToLobbyAsync(int accountId,
                                                                         LobbyTypeEnum lobbyType,
                                                                         CancellationToken token) {
    if (!m.Lobby->IsInLobbyNow().Value()) {
        const std::optional<ModeInfo> mode = co_await GetModeInfo(lobbyType, token);
        if (!mode) co_return false;
        co_await CreateLobby(lobbyType, *mode, token);
        // It may have failed, or the player was offered a reminder.
        if (!m.Lobby->IsInLobbyNow().Value()) co_return false;
    } else if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) {
        co_return false;
    }
    // The id must be read here, after the creation, as before it there was no lobby to invite to.
    co_return co_await InviteToLobbyAsync(m.Lobby->CurrentLobbyId, accountId, token);
}

/// A team plays whatever is matched next.
Task<std::optional<ModeInfo>> LobbyInvitePlayerService::GetModeInfo(LobbyTypeEnum lobbyType,
                                                                    CancellationToken token) {
    // The player is not asked for a team's mode: it is PVP with the players config of the soonest
    // interval. For a lobby he chooses, and an empty result ends the invitation.
    if (lobbyType == LobbyTypeEnum::TEAM)
        co_return ModeInfo{MultiplayerMissionTypeEnum::PVP,
                           m.Intervals->GetSoonestInterval().MissionPlayersConfig};
    co_return co_await m.ModeSelection->GetModeInfo(lobbyType, std::nullopt, /*includeAll=*/false, token);
}

// Failures are logged and shown here but not passed on, so the caller has to look at IsInLobbyNow
// to learn whether there is a lobby.
Task<> LobbyInvitePlayerService::CreateLobby(LobbyTypeEnum lobbyType, ModeInfo mode,
                                             CancellationToken token) {
    try {
        co_await m.Creation->CreateLobbyAsync(lobbyType, mode.MultiplayerMissionType,
                                              mode.MissionPlayersConfig, token);
    } catch (const std::exception& failure) {
        HVLogger::Exception("LobbyInvitePlayerService.CreateLobbyAndInviteAsync: Can not create lobby!",
                            std::current_exception());
        // The cast gives null for anything but a refusal by the server. So a refusal with
        // STATUS_SERVICE_UNAVAILABLE shows error 2, while another refusal or a lost connection
        // shows error 1.
        const auto* const refusal = dynamic_cast<const ServerNotConfirmedException*>(&failure);
        const bool isUnavailable =
            refusal && refusal->Status() == CreateLobbyAnswer::STATUS_SERVICE_UNAVAILABLE;
        m.Dialogs->ShowError(Ids::FAILED_TO_CREATE_LOBBY, DomainEnum::LOBBY,
                             isUnavailable ? kCreatingUnavailable : kLobbyNotCreated, nullptr,
                             Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
    }
}

}  // namespace zarn::lobby
