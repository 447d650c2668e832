#include "client/meta/frame/connector/MainRun.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/connector/CheckerWaitMessage.h"
#include "client/connector/DialogStates.h"
#include "client/connector/ErrorConverters.h"
#include "client/connector/TimeSynchronizer.h"
#include "client/data/SmallModels.h"
#include "client/meta/frame/connector/MainSessionRestore.h"
#include "core/analytics/ClientEventsService.h"

namespace zarn::frame {
namespace {

using net::NetworkEventType;
using net::TimeoutExpiredReason;
using net::SessionRestoreStatusConverter::ConvertToSessionRestoreReason;

constexpr std::int64_t kTimeSynchronizationInterval = 180'000;

/// A silent server is no fault of the socket as long as the client's own messages go out.
class MainRunCheckerWaitMessage final : public net::NetworkConnectorCheckerWaitMessage {
 public:
    using NetworkConnectorCheckerWaitMessage::NetworkConnectorCheckerWaitMessage;

 private:
    TimeoutExpiredReason CheckSocketIsIdle(std::int64_t nowTime) const override {
        const TimeoutExpiredReason reason = NetworkConnectorCheckerWaitMessage::CheckSocketIsIdle(nowTime);
        const bool isSending =
            nowTime - m_network.TimeLastSendedMessages() <= m_connector.SendMessageTimeout();
        return reason == TimeoutExpiredReason::SocketIsIdle && isSending ? TimeoutExpiredReason::HaveTime
                                                                         : reason;
    }
};

}  // namespace

void CSMainRun::OnStart() {
    Main().Service<PersistentMainReadyToActModel>()->SetDataReady();
    ClientMainContext::RefusedBattleId = nullptr;
    Main().SetCSRunned(true);
}

void CSMainRun::OnEnd() {
    Main().SetCSRunned(false);
    const auto synchronizer = std::exchange(m_periodicTimeSynchronizer, nullptr);
    if (synchronizer && synchronizer->IsRunning()) Main().ConnectorStateClose(*synchronizer);
}

void CSMainRun::OnActivate() {
    if (!m_periodicTimeSynchronizer) {
        m_periodicTimeSynchronizer = Add<net::CSPeriodicTimeSynchronizer>(
            /*isApplySynchronization=*/true, kTimeSynchronizationInterval,
            Main().Service<IClientEventsService>());
        // The battle's server tells its own time, by which no day begins.
        if (ClientMainContext::Session.MainStartMode == MainStartMode::FromBattle)
            m_periodicTimeSynchronizer->MeasureAtOnce();
    }
    m_periodicTimeSynchronizer->SetActive(true);
}

void CSMainRun::OnDeactivate() {
    if (m_periodicTimeSynchronizer) m_periodicTimeSynchronizer->SetActive(false);
}

void CSMainRun::Update() {
    if (Network().ProcessingAllReceivedMessages()) return;
    if (Main().ReachInactivityByPauseTimeout(ClientConfigurationStatic::SESSION_INACTIVITY_TIMEOUT))
        return Main().ToReloading(LogoutReason::Pause);
    const TimeoutExpiredReason reason = MainRunCheckerWaitMessage(Main()).Check();
    if (reason != TimeoutExpiredReason::HaveTime)
        Main().ToSessionRestore(ConvertToSessionRestoreReason(reason));
}

void CSMainRun::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::SerializationError) return ExplainAndRelogin(LogoutReason::Exception);
    if (eventType == NetworkEventType::ConnectionError && Network().Dispatcher().TooLongSessionInactivity())
        return ExplainAndRelogin(LogoutReason::ConnectionTroubles);
    Main().ToSessionRestore(ConvertToSessionRestoreReason(eventType));
}

void CSMainRun::ExplainAndRelogin(LogoutReason reason) {
    Main().SendSessionEvent(net::SessionEventType::SessionRestorationFailed);
    Add<net::CSShowInformationWindow>(NoConnectionContent(), DomainEnum::AUTHORIZATION,
                                      WhileRunning([=, this] { ToRelogin(reason); }));
}

}  // namespace zarn::frame
