#pragma once
#include "client/battle/entry/connector/BattleConnector.h"
#include "client/connector/MessageWaiter.h"
#include "shared/protocol/battle/BattleFlowMessages.h"

// The states before the battle runs.

namespace zarn::view {

/// While the scene is built. What the server sends meanwhile stays in the queue.
class CSBattleInitializeWaiter final : public BattleConnectorState {
 public:
    std::string StateToString() const override { return "Wait"; }

    void OnSceneReady();

 private:
    void Update() override;
    void OnNetworkEvent(net::NetworkEventType eventType) override;
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    bool m_isSceneReady = false;
};

/// Says that the client is ready, and waits for the time at which the battle begins.
class CSAppointStartBattleReceiver final : public net::CSAbstractMessageWaiter<AppointStartMessage> {
 private:
    int GetResponseTimeout() const override;
    void SendRequest() override;
    ConnectorStateErrors DoMessageReceived(AppointStartMessage& notification) override;
    void ToCompleted() override;
    void OnActivate() override;
    void ToFailed(ConnectorStateErrors error) override;
    void ToCompletedImpl() override {}
    void ToFailedImpl(ConnectorStateErrors) override {}
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    bool m_isAppointed = false;
};

/// Until the battle runs, the server may call it off.
class CSStartBattleCancellationNotificationWaiter final : public net::CSAbstractBackground {
 private:
    void OnStart() override;
    void OnEnd() override { m_listening = {}; }

    Subscription m_listening;
};

}  // namespace zarn::view
