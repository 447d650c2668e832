#include "client/battle/entry/matching/MatchingService.h"

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/data/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::view {
namespace {

using Cancellation = MatchingCancellationNotification;
using Ids = LocalizationStringIds;
using Messages = net::IServerMessagesService;
using enum MatchingErrorIds;

constexpr Messages::Milliseconds PVP_MATCHING_TIMEOUT_MS(std::numeric_limits<int>::max());

AnswerStatusErrorHandler::ContentByAnswerStatus DialogsByCause() {
    const auto failed = [](std::optional<MatchingErrorIds> id = {}, TextOrId message = {}) {
        return DialogWindowContent{
            Ids::FAILED_TO_START_BATTLE_PLEASE_TRY_AGAIN, message,
            id.transform([](auto known) { return static_cast<std::uint16_t>(known); })};
    };
    const auto cancelled = [](Ids message) {
        return DialogWindowContent{Ids::MATCHING_CANCELED, message, {}};
    };
    return {{Cancellation::CANCEL_UNKNOWN,
             failed(MATCHING_OTHER_ERRORS, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN)},
            {Cancellation::CANCEL_PVE_MATCHING,
             cancelled(Ids::INTERNET_CONNECTION_HAS_BROKEN_CHECK_INTERNET_SETTINGS)},
            {Cancellation::CANCEL_PVP_MATCHING,
             cancelled(Ids::INTERNET_CONNECTION_HAS_BROKEN_CHECK_INTERNET_SETTINGS)},
            {Cancellation::CANCEL_CLIENT_PAUSE, cancelled(Ids::MATCHING_CANCEL_DONT_QUIT_THE_GAME)},
            {Cancellation::CANCEL_LOBBY_EXCEPTION, failed()},
            {Cancellation::CANCEL_GROUP_EXCEPTION, failed()},
            {Cancellation::CANCEL_PVE_EXCEPTION, failed()},
            {Cancellation::CANCEL_PVP_EXCEPTION, failed()},
            {Cancellation::CANCEL_ENEMY_NOT_FOUND, {Ids::MATCHING_CANCEL_ENEMY_NOT_FOUND, {}, {}}},
            {Cancellation::CANCEL_LOBBY_SLOT_IS_EMPTY, cancelled(Ids::TEAM_IS_NOT_FULL)},
            {Cancellation::CANCEL_LOBBY_DISPOSED, {Ids::LOBBY_WAS_DISPOSED, Ids::LEADER_QUIT, {}}},
            {Cancellation::NOT_FOUND_AVAILABLE_BS_BY_BATTLE_LOGIC,
             failed(NOT_FOUND_AVAILABLE_BS_BY_BATTLE_LOGIC)},
            {Cancellation::STATUS_SERVICE_UNAVAILABLE,
             failed(SERVICE_UNAVAILABLE, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN)}};
}

Ref<JoinToPveRequest> PveRequest(const MatchingParams& wish) {
    if (!wish.MissionDescription) throw ArgumentNullException("MissionDescription");
    const auto request = New<JoinToPveRequest>();
    request->Mission = wish.MissionDescription;
    request->GaiName = wish.GAIName;
    return request;
}

Ref<JoinToPvpRequest> PvpRequest(const MatchingParams& wish) {
    const auto request = New<JoinToPvpRequest>();
    request->Mission = wish.MissionDescription;
    request->FactionId = wish.Faction.value_or(FactionEnum{});
    request->GaiName = wish.GAIName;
    request->Players = wish.PlayersConfig.value_or(MissionPlayersConfigEnum{});
    request->MissionType = wish.MatchingMode == MatchingMode::Arena ? MultiplayerMissionTypeEnum::ADVENTURE
                                                                    : MultiplayerMissionTypeEnum::PVP;
    request->CompetitionId = wish.CompetitionId;
    return request;
}

Task<> CheckPings(std::shared_ptr<net::IPingHostsRepository> hosts, CancellationToken token) {
    if (!co_await WithCancellation(hosts->CheckPingsAsync(), token))
        HVLogger::Error("MatchingService::CheckPingsAsync:: cant ping battle hosts", {},
                        DebugOptions::DoNotStore);
}

std::exception_ptr AlreadyStarted(const MatchingParams& wish) {
    return std::make_exception_ptr(HVMatchingAlreadyStartedException(
        "HVMatchingAlreadyStartedException",
        {{CEParamNameS::Mission, wish.MissionDescription ? wish.MissionDescription->ToString() : "null"},
         {CEParamNameI::FactionId, static_cast<int>(wish.Faction.value_or(FactionEnum{}))},
         {CEParamNameS::MissionPlayersConfig, wish.PlayersConfig.value_or(MissionPlayersConfigEnum{})}}));
}

}  // namespace

HVMatchingCanceledException::HVMatchingCanceledException(const Cancellation& cancellation)
    : HVException("HVMatchingCanceledException",
                  {{CEParamNameS::Status, Cancellation::Constants().NameOf(cancellation.Cause)}}),
      Status(cancellation.Cause) {}

MatchingService::MatchingService(Needs needs)
    : m(std::move(needs)), m_answerStatusErrorHandler(m.Dialogs, DialogsByCause()) {}

Task<> MatchingService::MatchForBattleAsync(MatchingParams matchingParams, CancellationToken token) {
    if (std::exchange(m_isMatching, true)) co_return HandleExceptions(AlreadyStarted(matchingParams));
    try {
        co_await MatchForBattleInternalAsync(matchingParams, token);
    } catch (const OperationCanceledException&) {
        if (const auto cancellation = std::exchange(m_matchingCancellationNotification, nullptr))
            HandleExceptions(std::make_exception_ptr(HVMatchingCanceledException(*cancellation)));
    } catch (const HVJoinBattleException& refusal) {
        HandleHVJoinBattleException(refusal.Status(), matchingParams.IsPve());
    } catch (const std::exception&) {
        HandleExceptions(std::current_exception());
    }
    m_isMatching = false;
    m.Model->ClearMatchingMode();
}

Task<> MatchingService::MatchForBattleInternalAsync(MatchingParams wish, CancellationToken callersToken) {
    const CancellationToken life = Cts.Token();
    m.Model->CurrentMatchingParams = std::optional(wish);
    m.Model->MatchingCancelCts =
        std::make_shared<CancellationTokenSource>(CancellationTokenSource::LinkedTo({life, callersToken}));
    const CancellationToken token = m.Model->MatchingCancelCts->Token();
    const Subscription ending([this] { CancelMatchingToken(); });
    m_isServerAsked = wish.MatchingMode == MatchingMode::PvpTeams;
    if (m_isServerAsked) {
        // The team is in the queue already: its battle, or the end of the queue, may come at any moment.
        TaskUtils::HVForgetWithCancelling(CheckPings(m.PingHosts, life));
    } else if (!wish.IsPve()) {
        co_await CheckPings(m.PingHosts, token);
    }
    m_isServerAsked = true;
    m.Reactor->GoToBattleHandler =
        wish.IsPve() ? m.Reactor->GoToPveBattleHandler() : m.Reactor->GoToPvpBattleHandler();

    const Subscription cancellations = m.Messages->SubscribeUsing<Cancellation>(
        [this](Cancellation& cancellation) {
            m_matchingCancellationNotification = &cancellation;
            CancelMatchingToken();
        },
        token);

    if (wish.MatchingMode != MatchingMode::PvpTeams) co_await SendJoinBattleRequestAsync(wish, token);
    if (!wish.IsPve()) {
        const auto finished = co_await m.Messages->ReceiveAsync<MatchingFinishedNotification>(
            token, nullptr, PVP_MATCHING_TIMEOUT_MS, Messages::Options::None);
        m.Model->OnReceivedBattleStartTime(finished->Start);
    }
    const bool isInBackground =
        m.RemoteParams->GetValueBool(ClientRemoteParameters::Matching_UseBackgroundMatching, false);
    const auto call = co_await m.Messages->ReceiveAsync<GoToBattleNotification>(
        token, nullptr, Messages::kTimeout,
        isInBackground ? Messages::Options::None : Messages::Options::Unostentatious);
    GoToBattleNotificationReactor::Check(*call);
    if (!wish.IsPve() && wish.MatchingMode != MatchingMode::Competition) m.Model->OnBattleFound();
}

Task<> MatchingService::SendJoinBattleRequestAsync(MatchingParams wish, CancellationToken token) {
    Ref<ConfirmationMessage> answer;
    if (wish.IsPve()) {
        answer = co_await m.Messages->SendAndReceiveAsync<JoinToPveAnswer>(PveRequest(wish), token);
    } else {
        answer = co_await AskForOpponentsAsync(PvpRequest(wish), token);
    }
    MessageHelper::ThrowIfNotConfirmed<HVJoinBattleException>(*answer);
}

Task<Ref<JoinToPvpAnswer>> MatchingService::AskForOpponentsAsync(Ref<JoinToPvpRequest> request,
                                                                 CancellationToken token) {
    try {
        co_return co_await m.Messages->SendAndReceiveAsync<JoinToPvpAnswer>(std::move(request), token);
    } catch (const OperationCanceledException&) {
        // A server that was only slow finds this behind the request, and calls nobody who has given up.
        if (!token.IsCancellationRequested())
            TaskUtils::HVForgetWithCancelling(
                m.Messages->SendNotMandatoryAsync(New<CancelJoinToPvpRequest>(), token));
        throw;
    }
}

void MatchingService::CancelMatchingToken() {
    if (const auto source = std::exchange(m.Model->MatchingCancelCts, nullptr)) source->Cancel();
}

void MatchingService::CancelMatchingIfActive() {
    if (m.Model->MatchingCancelCts) CancelPvPMatching();
}

void MatchingService::CancelPvPMatching() {
    if (m_isMatching && !m_isServerAsked) return CancelMatchingToken();
    TaskUtils::HVForgetWithCancelling(CancelPvPMatchingAsync());
}

Task<> MatchingService::CancelPvPMatchingAsync() {
    try {
        const auto answer = co_await m.Messages->SendAndReceiveAsync<CancelJoinToPvpAnswer>(
            New<CancelJoinToPvpRequest>(), Cts.Token());
        if (answer->Status == CancelJoinToPvpAnswer::STATUS_ALREADY_MATCHED)
            co_return UI::InfoFeed().AddMessage(Ids::CANT_CANCEL_PVP_MATCHING_OPPONENT_EXISTS,
                                                InfoFeedColor::Red);
        MessageHelper::ThrowIfNotConfirmed<HVCancelJoinToPvPException>(*answer);
        m_matchingCancellationNotification = nullptr;
        CancelMatchingToken();
    } catch (const std::exception&) {
        HVLogger::Exception(std::current_exception());
        ShowError(Ids::CANCEL_PVP_MATCHING_ERROR, CANCEL_MATCHING_OTHER_ERRORS);
    }
}

void MatchingService::HandleHVJoinBattleException(int status, bool isPve) const {
    static_assert(int{JoinToPveAnswer::STATUS_BATTLE_LOGIC_TOO_OLD} ==
                  JoinToPvpAnswer::STATUS_BATTLE_LOGIC_TOO_OLD);
    const int tooNew = isPve ? int{JoinToPveAnswer::STATUS_BATTLE_LOGIC_TOO_NEW}
                             : JoinToPvpAnswer::STATUS_BATTLE_LOGIC_TOO_NEW;
    HVLogger::Error("MatchingService.HandleHVJoinBattleException:: HVJoinBattleException throwed: ",
                    {{CEParamNameS::Status, status}});
    ShowError(Ids::FAILED_TO_START_BATTLE_PLEASE_TRY_AGAIN,
              status == JoinToPveAnswer::STATUS_BATTLE_LOGIC_TOO_OLD ? TOO_OLD_BATTLE_LOGIC_LEVEL
              : status == tooNew                                     ? TOO_NEW_BATTLE_LOGIC_LEVEL
                                                                     : EXCEPTION_THROWED);
}

void MatchingService::HandleExceptions(const std::exception_ptr& exception) const {
    try {
        std::rethrow_exception(exception);
    } catch (const HVMatchingCanceledException& cancelled) {
        if (cancelled.Status == Cancellation::CANCEL_BY_LEADER) return;
        m_answerStatusErrorHandler.ShowDialogWindowByAnswerStatus(
            cancelled.Status, DomainEnum::MATCHING, Ids::CANCEL_PVP_MATCHING_ERROR,
            static_cast<std::uint16_t>(CANCEL_MATCHING_OTHER_ERRORS));
    } catch (...) {
        HVLogger::Exception(exception);
        ShowError(Ids::FAILED_TO_START_BATTLE_PLEASE_TRY_AGAIN, EXCEPTION_THROWED);
    }
}

void MatchingService::ShowError(Ids header, MatchingErrorIds id) const {
    m.Dialogs->ShowError(header, DomainEnum::MATCHING, static_cast<std::uint16_t>(id));
}

}  // namespace zarn::view
