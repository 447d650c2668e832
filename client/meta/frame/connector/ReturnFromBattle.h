#pragma once
#include "client/meta/frame/connector/MainConnector.h"

namespace zarn::frame {

/// The first state after a battle: connects to the main server again, and takes up the session that it had
/// there. Any failure ends in a new logon.
class CSMainReturnFromBattle final : public CSMainState {
 public:
    NESTED_ENUM(States, ReconnectionWait, ConnectionSend, ReturnFromBattleSend)
    std::string StateToString() const override { return EnumText(m_state); }

 private:
    void OnStart() override;
    void OnEnd() override;
    void Update() override;
    void OnNetworkEvent(net::NetworkEventType eventType) override;
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    void Connect();
    void OnConnectionFailed(ConnectorStateErrors error, net::NetworkSocketErrors);
    void OnRequestFailed(ConnectorStateErrors error);
    void OnIllegalError(ConnectorStateErrors error);
    void ToIterationFailed(ConnectorStateErrors error);
    void ToCompleted();
    void ToFailed(ConnectorStateErrors error);

    States m_state = States::ConnectionSend;
    std::int64_t m_disconnectedTime = 0;
    int m_numberConnectionAttempts = 0;
    Subscription m_waitingWindow;
};

/// The first state after a replay, which the server knows nothing of: for it, the connection was only lost.
class CSMainReturnFromBattleReplay final : public CSMainState {
 private:
    void OnStart() override;
    void Update() override {}
    void OnNetworkEvent(net::NetworkEventType) override {}
    void OnApplicationEvent(net::ApplicationEvent) override {}
    void ToCompleted();
};

}  // namespace zarn::frame
