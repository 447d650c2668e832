#include "client/meta/frame/connector/ReadyToAct.h"

#include "client/app/config/ClientContext.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/utils/MissionUtils.h"
#include "client/connector/CheckInternet.h"
#include "client/connector/DialogStates.h"
#include "client/connector/TimeSynchronizer.h"
#include "client/data/ClientBattleDescription.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/meta/ParamNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/analytics/ClientEventsService.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::frame {
namespace {

using Ids = LocalizationStringIds;

constexpr std::uint16_t kFailedErrorId = 10, kIncompatibleBattleErrorId = 25;
constexpr int kPremiumMinimap = 1;

bool NamesABattle(const GoToBattleProposal& proposal) {
    return proposal.Description && proposal.Description->MissionDescription &&
           !proposal.Description->BattleId.IsEmpty() && !proposal.HostAddresses.IsEmpty() &&
           proposal.HostAddresses[0];
}

}  // namespace

void CSMainReadyToAct::OnStart() {
    ClientContext::LoadingStatus().SetState(ClientMainLoadingStatus::ReadyToAct);
    net::MessageDispatcher& messages = Network().Dispatcher();
    m_listening += messages.Subscribe<ReadyToActAnswer>([this](ReadyToActAnswer&) {
        m_mayAct = true;
        FollowAnswer();
    });
    m_listening += messages.Subscribe<GoToBattleProposal>([this](GoToBattleProposal& proposal) {
        m_proposal = &proposal;
        FollowAnswer();
    });
    Network().SendMessageAsync(New<ReadyToActRequest>());
    Add<net::CSPingWaiter>();

    m_loadingWindow = Main().CreateLoadingWindow(LoadingWindowType::Simple);
    const UILoadingWindow::Progress ofLogon = std::exchange(ClientMainContext::Session.Progress, nullptr);
    m_loadingWindow->ShowCommon(/*smoothly=*/false,
                                ofLogon ? ofLogon : std::make_shared<LoadingWindowProgressCalculator>());
    SendLoadingEvent();
    if (!Network().IsTrueConnected()) CheckInternet();
}

void CSMainReadyToAct::OnEnd() {
    m_listening.Clear();
    if (m_loadingWindow) m_loadingWindow->Hide();
}

void CSMainReadyToAct::SendLoadingEvent() const {
    const LoadingStateAnalyzer& status = ClientContext::LoadingStatus();
    ParamsPairList parameters = status.GetCurrentStatistics();
    parameters.Add(CEParamNameI::MainSceneLoadingDuration,
                   status.GetTimeBetweenStates(LoadingStateAnalyzer::LOADING_STATUS_COMPLETED));
    Main().Service<IClientEventsService>()->SendCommonEvent(ClientEventName::MainLoading,
                                                            std::move(parameters));
}

void CSMainReadyToAct::FollowAnswer() {
    // It may come out of the queue while a broken connection is being restored.
    if (!IsActive()) return;
    if (m_mayAct) return ToCompleted();
    if (m_proposal) ConsiderProposal();
}

void CSMainReadyToAct::ConsiderProposal() {
    const Text refusedBattleId = std::exchange(ClientMainContext::RefusedBattleId, nullptr);
    if (!NamesABattle(*m_proposal) || m_proposal->Description->BattleId == refusedBattleId) return Refuse();
    if (!m_proposal->Started) return Accept();
    m_proposal->Incompatible ? ExplainIncompatibleBattle() : AskWhetherToResume();
}

void CSMainReadyToAct::AskWhetherToResume() {
    Ask([this](IDialogWindowUIService& dialogs) {
        dialogs.ShowConfirmation("", WhileRunning(&CSMainReadyToAct::Accept),
                                 WhileRunning(&CSMainReadyToAct::Refuse),
                                 Ids::YOU_HAVE_AN_UNFINISHED_BATTLE_DO_YOU_WANT_TO_CONTINUE_IT);
    });
}

void CSMainReadyToAct::ExplainIncompatibleBattle() {
    const DialogWindowErrorCode code{DomainEnum::AUTHORIZATION, kIncompatibleBattleErrorId};
    Ask([=, this](IDialogWindowUIService& dialogs) {
        dialogs.Show({SupportDialogButton([&dialogs, code] { dialogs.MailToSupport(code); }),
                      ActionDialogButton(WhileRunning(&CSMainReadyToAct::Refuse))},
                     GUIManagedWindowDepth::NetworkOrError, Ids::FAILED_TO_RECONNECT_TO_THE_BATTLE_SERVER,
                     code);
    });
}

void CSMainReadyToAct::Accept() {
    using enum view::InitializationBattleType;
    const Ref<GoToBattleProposal> proposal = std::exchange(m_proposal, nullptr);
    SendConfirmation(true);
    const bool isPremium = Main().Service<PersistentFeaturePacksRepository>()->IsFeaturePackEnabled(
        FeaturePackEffectEnum::Premium);
    Main().GoToBattle({.BattleId = proposal->Description->BattleId,
                       .HostAddress = proposal->HostAddresses[0],
                       .Description = proposal->Description,
                       .PlayerSessionId = proposal->PlayerSessionId,
                       .MinimapID = isPremium ? kPremiumMinimap : ClientBattleDescription::NO_MINIMAP},
                      MissionUtils::IsMissionPvE(*proposal->Description->MissionDescription) ? Pve : Pvp, {});
}

void CSMainReadyToAct::Refuse() {
    m_proposal = nullptr;
    SendConfirmation(false);
    ToCompleted();
}

void CSMainReadyToAct::SendConfirmation(bool confirm) const {
    const auto confirmation = New<GoToBattleConfirmation>();
    confirmation->Confirm = confirm;
    Network().SendMessageAsync(confirmation);
}

void CSMainReadyToAct::OnNetworkEvent(net::NetworkEventType eventType) {
    if (eventType == net::NetworkEventType::ConnectionError) return CheckInternet();
    ToFailed(eventType == net::NetworkEventType::SerializationError ? ConnectorStateErrors::SerializationError
                                                                    : ConnectorStateErrors::Failed);
}

void CSMainReadyToAct::CheckInternet() {
    Add<net::CSCheckInternetAvailable>(WhileRunning([this](net::CheckInternetAvailableResult) {
        Main().ToSessionRestore(SessionRestoreReason::ConnectionBroken);
    }));
}

void CSMainReadyToAct::ToCompleted() {
    ClientContext::LoadingStatus().SetState(ClientMainLoadingStatus::Completed);
    ToRun();
}

void CSMainReadyToAct::ToFailed(ConnectorStateErrors error) {
    HVLogger::ErrorFmt("Failed ready to act (error={0})", error);
    m_listening.Clear();
    const LogoutReason reason = error == ConnectorStateErrors::SerializationError ? LogoutReason::Exception
                                                                                  : LogoutReason::AuthFailed;
    Add<net::CSShowInformationWindow>(
        DialogWindowContent{Ids::FAILED_TO_RESTORE_A_SESSION_ON_THE_BATTLE_SERVER, {}, kFailedErrorId},
        DomainEnum::AUTHORIZATION, WhileRunning([=, this] { ToRelogin(reason); }));
}

}  // namespace zarn::frame
