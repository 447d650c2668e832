#pragma once
#include "client/battle/entry/connector/BattleConnector.h"

namespace zarn {
struct BattleFinishNotification;
}

namespace zarn::net {
class CSPeriodicTimeSynchronizer;
}

namespace zarn::view {

/// While the battle is played: it lets the server's messages in, watches the connection, keeps the clocks
/// together, and holds the logic while the application is away.
class CSBattleRun final : public BattleConnectorState {
 public:
    NESTED_ENUM(PauseLogicReason, CSBattleRunDeactivate, ApplicationPause)

    std::string StateToString() const override { return "Run"; }

    /// The views have come to the end. The player waits until the server says so too, but not for ever.
    void ClientLogicBattleFinishNotify();

 private:
    void OnStart() override;
    void OnEnd() override;
    void OnActivate() override;
    void OnDeactivate() override;
    void Update() override;
    void OnNetworkEvent(net::NetworkEventType eventType) override;
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    ClientBattleNetworkConnector& Connector() const;
    void PauseLogic(PauseLogicReason reason);
    /// Once the application is there and the session works.
    void TryResumeLogic();
    void ResumeLogic();
    void StopTimeSynchronizer();

    Task<> WaitForFinishNotification(CancellationToken token);
    void OnBattleFinishNotification(const BattleFinishNotification& notification);
    void BattleEnding(int finishTick, int winnerAllianceId);

    Subscription m_logicWaitHandle, m_finishMessage, m_forcedFinish;
    std::shared_ptr<net::CSPeriodicTimeSynchronizer> m_periodicTimeSynchronizer;
    bool m_isWaitingForFinish = false;
    DateTime m_lastPauseTimeUtc = DateTime::UtcNow();
};

}  // namespace zarn::view
