/*
 * Creates lobbies and takes them into battle, or calls the start off again. Creation first checks
 * that a team's mode is open, then asks the server, shows the lobby and tells the listeners.
 * Starting and cancelling pass their request through the guard along with a table of what to show
 * for each failure. A flag keeps a second start from being sent while the first is under way.
 */
#include "client/meta/lobby/common/LobbyBattleServices.h"

#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyRequestGuard.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

constexpr Ids DIALOG_WINDOW_HEADER = Ids::FAILED_TO_START_BATTLE_PLEASE_TRY_AGAIN;

// Tells apart failures that appear under the same header.
enum StartErrorId : std::uint16_t {
    kLobbyNotFound = 11,
    kStartUnavailable = 12,
    kNotStarted = 13,
    kNotCancelled = 14,
    kCancelUnavailable = 15,
};

}  // namespace

Task<> LobbyCreationService::CreateLobbyAsync(LobbyTypeEnum lobbyType, MultiplayerMissionTypeEnum missionType,
                                              MissionPlayersConfigEnum playersConfig,
                                              CancellationToken token) {
    const ModeInfo mode{missionType, playersConfig};
    // Teams depend on the matching intervals, other lobbies do not. If the mode is closed, the
    // player is led to the subscription window instead; no lobby is made and OnLobbyCreated is not
    // raised.
    if (lobbyType == LobbyTypeEnum::TEAM && !m.MatchingIntervals->IsModeAvailable(mode)) {
        co_return co_await m.Screens->GoToAsync(
            {LocationType::MatchingSubscribeWindow, std::make_shared<MatchingSubscribeDataToGo>(mode)});
    }
    const auto answer =
        co_await m.Messages->SendCreateLobbyRequestAsyncStrict(lobbyType, missionType, playersConfig, token);
    // The screen gets the lobby from the answer. Listeners are told only after the change of
    // screen is done, and not at all if a step before has thrown.
    co_await m.Screens->GoToAsync({LocationType::Lobby, std::make_shared<LobbyScreenData>(answer->Lobby)});
    OnLobbyCreated.RaiseGuarded("LobbyCreationService.CreateLobbyAsync");
}

Task<Ref<LobbyJoinToBattleAnswer>> LobbyGoToBattleService::SendLobbyJoinToBattleRequestAndHandleErrorsAsync(
    int currentLobbyId, const List<Ref<LobbySlot>>& lobbySlots, CancellationToken token) {
    // Tests and sets the flag in one step. A second call throws before `loading` exists, so it
    // does not clear the flag that belongs to the first.
    if (std::exchange(m_isLobbyLoading, true)) {
        throw HVException(
            "LobbyGoToBattleService.SendLobbyJoinToBattleRequestAndHandleErrorsAsync:: "
            "LobbyJoinToBattleRequest sended twice");
    }
    // Clears the flag on every way out, exceptions included, so that the player can try again
    // after a failure.
    const Subscription loading([this] { m_isLobbyLoading = false; });
    using Answer = LobbyJoinToBattleAnswer;
    // Awaited here and not just handed on, which keeps `loading` alive until the answer is there.
    // Changed slots and an absent player have texts of their own, while a lobby not found shows
    // error number 11.
    co_return co_await m.Guard->Guarded(
        m.Messages->SendLobbyJoinToBattleRequestAsyncStrict(currentLobbyId, lobbySlots, token),
        {.Header = DIALOG_WINDOW_HEADER,
         .ErrorId = kNotStarted,
         .UnavailableErrorId = kStartUnavailable,
         .GoneText = "LobbyJoinToBattleAnswer.LOBBY_NOT_FOUND",
         .Reasons = {
             {Answer::LOBBY_SLOTS_INCONSISTENCY, {DIALOG_WINDOW_HEADER, Ids::SQUAD_LIST_HAS_CHANGED, {}}},
             {Answer::PLAYER_IS_AWAY, {DIALOG_WINDOW_HEADER, Ids::PLAYER_IS_OFFLINE, {}}},
             {Answer::LOBBY_NOT_FOUND, {DIALOG_WINDOW_HEADER, {}, kLobbyNotFound}}}});
}

Task<Ref<CancelLobbyJoinToBattleAnswer>>
LobbyGoToBattleService::SendCancelLobbyJoinToBattleRequestAndHandleErrorsAsync(int currentLobbyId,
                                                                               CancellationToken token) {
    // Hands the guard's task straight on, as there is no flag to hold until it ends.
    return m.Guard->Guarded(
        m.Messages->SendCancelLobbyJoinToBattleRequestAsyncStrict(currentLobbyId, std::move(token)),
        {.Header = DIALOG_WINDOW_HEADER,
         .ErrorId = kNotCancelled,
         .UnavailableErrorId = kCancelUnavailable,
         .GoneText = "CancelLobbyJoinToBattleAnswer.LOBBY_NOT_FOUND"});
}

}  // namespace zarn::lobby
