#pragma once
#include "client/connector/Connector.h"

namespace zarn::net {

/// The connector of a scene that talks to the main server: the logon and the main scene.
class AbstractClientMenuNetworkConnector : public AbstractClientNetworkConnector {
 public:
    net::ServerType ServerType() const override { return net::ServerType::Main; }
    void ToReloading(LogoutReason reason) override;
    /// Blocks until the request is written, for five seconds at most.
    void SendMessageLogoutRequest(LogoutReason reason) override;

    int SendMessageTimeout() const override;
    int ReceiveMessageTimeout() const override;
    int ReceiveMessageTimeoutInactivity() const override;
    int LongReceiveMessageTimeout() const override;

 protected:
    bool TooLongSessionInactivity() override { return Network().Dispatcher().TooLongSessionInactivity(); }
};

/// Says goodbye to the server and disconnects; whatever goes wrong meanwhile only makes that shorter.
class CSAbstractLogout : public AbstractConnectorState {
 public:
    NESTED_ENUM(States, LogoutSend, LogoutWait, DelayWait, LogoutCompleted, Closed)

    /// Without a reason the server is told nothing.
    explicit CSAbstractLogout(LogoutReason reason);
    std::string StateToString() const override { return EnumText(m_state); }

 protected:
    /// Leaves the scene or the application.
    virtual void DoLogoutCompleted() = 0;

    /// While it is false the logout waits, but not for ever.
    bool IsDelayCompleted = true;

 private:
    void Update() override;
    void OnNetworkEvent(NetworkEventType) override { GoOn(); }
    void OnApplicationEvent(ApplicationEvent) override { m_state = States::LogoutCompleted; }

    void Step();
    void SendLogout();
    void GoOn() { m_state = IsDelayCompleted ? States::LogoutCompleted : States::DelayWait; }
    void GiveUpWhenLate(std::string_view error);

    const LogoutReason m_logoutReason;
    const std::int64_t m_sendRequestTime;
    States m_state;
    Network::SendResult m_sending;
};

/// Logs out behind a loading screen, and goes to the logon scene.
class CSMainRelogin : public CSAbstractLogout {
 public:
    using CSAbstractLogout::CSAbstractLogout;

 private:
    void OnStart() override;
    void DoLogoutCompleted() override;
};

class CSMainQuit : public CSAbstractLogout {
 public:
    using CSAbstractLogout::CSAbstractLogout;

 private:
    void DoLogoutCompleted() override;
};

/// Obeys the server's order to log in again.
class CSMainGoToReloginWaiter : public CSAbstractBackground {
 public:
    explicit CSMainGoToReloginWaiter(bool isNeedShowMsg) : m_isNeedShowMsg(isNeedShowMsg) {}

 private:
    void OnStart() override;
    void OnEnd() override { m_listening = {}; }
    void OnGoToRelogin(GoToRelogin& order);

    const bool m_isNeedShowMsg;
    Subscription m_listening;
};

}  // namespace zarn::net
