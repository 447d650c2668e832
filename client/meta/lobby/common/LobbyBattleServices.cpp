#include "client/meta/lobby/common/LobbyBattleServices.h"

#include "client/app/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/UnavailableDialog.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/net/messages/RequestRejects.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

constexpr Ids DIALOG_WINDOW_HEADER = Ids::FAILED_TO_START_BATTLE_PLEASE_TRY_AGAIN;

enum StartErrorId : std::uint16_t {
    kLobbyNotFound = 11,
    kStartUnavailable = 12,
    kNotStarted = 13,
    kNotCancelled = 14,
    kCancelUnavailable = 15,
};

AnswerStatusErrorHandler::ContentByAnswerStatus JoinToBattleDialogs() {
    using Answer = LobbyJoinToBattleAnswer;
    return {{Answer::LOBBY_SLOTS_INCONSISTENCY, {DIALOG_WINDOW_HEADER, Ids::SQUAD_LIST_HAS_CHANGED, {}}},
            {Answer::LOBBY_NOT_FOUND, {DIALOG_WINDOW_HEADER, {}, kLobbyNotFound}},
            {Answer::STATUS_SERVICE_UNAVAILABLE,
             {DIALOG_WINDOW_HEADER, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, kStartUnavailable}}};
}

}  // namespace

Task<> LobbyCreationService::CreateLobbyAsync(LobbyTypeEnum lobbyType, MultiplayerMissionTypeEnum missionType,
                                              MissionPlayersConfigEnum playersConfig,
                                              CancellationToken token) {
    const ModeInfo mode{missionType, playersConfig};
    if (lobbyType == LobbyTypeEnum::TEAM && !m.MatchingIntervals->IsModeAvailable(mode)) {
        co_return co_await m.Screens->GoToAsync(
            {LocationType::MatchingSubscribeWindow, std::make_shared<MatchingSubscribeDataToGo>(mode)});
    }
    const auto answer =
        co_await m.Messages->SendCreateLobbyRequestAsyncStrict(lobbyType, missionType, playersConfig, token);
    co_await m.Screens->GoToAsync({LocationType::Lobby, std::make_shared<LobbyScreenData>(answer->Lobby)});
    OnLobbyCreated.RaiseGuarded("LobbyCreationService.CreateLobbyAsync");
}

LobbyGoToBattleService::LobbyGoToBattleService(Needs needs)
    : m(std::move(needs)),
      m_joinToBattle(m.Dialogs, JoinToBattleDialogs()),
      m_cancelBattle(m.Dialogs, WhenUnavailable(DIALOG_WINDOW_HEADER, kCancelUnavailable)) {}

Task<Ref<LobbyJoinToBattleAnswer>> LobbyGoToBattleService::SendLobbyJoinToBattleRequestAndHandleErrorsAsync(
    int currentLobbyId, const List<Ref<LobbySlot>>& lobbySlots, CancellationToken token) {
    if (std::exchange(m_isLobbyLoading, true)) {
        throw HVException(
            "LobbyGoToBattleService.SendLobbyJoinToBattleRequestAndHandleErrorsAsync:: "
            "LobbyJoinToBattleRequest sended twice");
    }
    const Subscription loading([this] { m_isLobbyLoading = false; });
    try {
        co_return co_await m.Messages->SendLobbyJoinToBattleRequestAsyncStrict(currentLobbyId, lobbySlots,
                                                                               token);
    } catch (const ServerNotConfirmedException& refusal) {
        if (refusal.Status() == LobbyJoinToBattleAnswer::LOBBY_NOT_FOUND)
            m.Quit->ForceQuitLobby("LobbyJoinToBattleAnswer.LOBBY_NOT_FOUND");
        m_joinToBattle.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(refusal.Status()),
                                                      DomainEnum::LOBBY, DIALOG_WINDOW_HEADER, kNotStarted);
    }
    co_return nullptr;
}

Task<Ref<CancelLobbyJoinToBattleAnswer>>
LobbyGoToBattleService::SendCancelLobbyJoinToBattleRequestAndHandleErrorsAsync(int currentLobbyId,
                                                                               CancellationToken token) {
    try {
        co_return co_await m.Messages->SendCancelLobbyJoinToBattleRequestAsyncStrict(currentLobbyId, token);
    } catch (const ServerNotConfirmedException& refusal) {
        if (refusal.Status() == CancelLobbyJoinToBattleAnswer::LOBBY_NOT_FOUND)
            m.Quit->ForceQuitLobby("CancelLobbyJoinToBattleAnswer.LOBBY_NOT_FOUND");
        m_cancelBattle.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(refusal.Status()),
                                                      DomainEnum::LOBBY, DIALOG_WINDOW_HEADER, kNotCancelled);
    }
    co_return nullptr;
}

}  // namespace zarn::lobby
