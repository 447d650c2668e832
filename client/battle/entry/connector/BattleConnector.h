#pragma once
#include "client/connector/Connector.h"

namespace zarn {
struct BattleLogicDesyncNotification;
struct DialogWindowContent;
}  // namespace zarn

namespace zarn::view {

class CSBattleRun;

/// The connector of a scene that talks to the battle server: the battle's loading, and the battle.
class AbstractClientBattleNetworkConnector : public net::AbstractClientNetworkConnector {
 public:
    /// The context's. A battle without a server has one that is never connected.
    net::Network& Network() override;
    net::ServerType ServerType() const override { return net::ServerType::Battle; }
    /// The stored battle stays, so that the new login leads back into it.
    void ToReloading(LogoutReason reason) override;
    /// Blocks until the request is written, for five seconds at most.
    void SendMessageLogoutRequest(LogoutReason reason) override;

    IDialogWindowUIService& DialogWindowUIService() override { return *m_dialogs; }
    IUIWindowManager* WindowManager() override { return m_windowManager.get(); }
    UIWaitingWindow* WaitingWindow() override;

    int SendMessageTimeout() const override;
    int ReceiveMessageTimeout() const override;
    int ReceiveMessageTimeoutInactivity() const override;
    int LongReceiveMessageTimeout() const override;

    void Construct(std::shared_ptr<IDialogWindowUIService> dialogs,
                   std::shared_ptr<IUIWindowManager> windowManager);
    /// Of the scene, for its states.
    Container& Services() const;

 protected:
    void OnFirstFrame() override;

 private:
    std::shared_ptr<IDialogWindowUIService> m_dialogs;
    std::shared_ptr<IUIWindowManager> m_windowManager;
    std::shared_ptr<net::Network> m_network;
};

/// That of the battle scene. With a server its states are, one after the other: CSBattleInitializeWaiter,
/// CSAppointStartBattleReceiver, CSBattleRun, CSBattleEndingWaiter and CSBattleFinish.
class ClientBattleNetworkConnector final : public AbstractClientBattleNetworkConnector {
 public:
    /// While that state is on the stack.
    CSBattleRun* BattleRun = nullptr;

    /// The scene is built and has shown its first tick.
    void ClientReadyToPlay();
    /// Tells the player, and then leaves.
    void BattleStartingFailed(const DialogWindowContent& dialogWindowContent, DomainEnum domain,
                              LogoutReason logoutReason);
    void ToQuitReplay();
    void ToSessionRestore(SessionRestoreReason reason, net::Completed onCompleted) override;
    void CloseStartBattleCancellationNotificationWaiter();

    /// A mission goes on without hearing from the server, and so its silence means nothing.
    static bool IsServerPveNormalExecuting();

    UILoadingWindow* CreateLoadingWindow(LoadingWindowType) override;
    std::int64_t LastActivityTime() const override;

 private:
    bool IsApplicationEventAllowed() const override;
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

    void OnBattleLogicDesyncNotification(const BattleLogicDesyncNotification& notification);

    State m_battleInitializeWaiter, m_startBattleCancellationNotificationWaiter;
    Subscription m_desyncs;
};

/// A state of one of these connectors.
class BattleConnectorState : public net::AbstractConnectorState {
 protected:
    void Update() override {}
    void OnNetworkEvent(net::NetworkEventType) override {}
    void OnApplicationEvent(net::ApplicationEvent) override {}

    Container& Services() const {
        return static_cast<AbstractClientBattleNetworkConnector&>(NetworkConnector()).Services();
    }
    template <class T>
    std::shared_ptr<T> Get() const {
        return Services().Resolve<T>();
    }
};

/// Puts a new state in the place of that one.
template <class Next, class... Arguments>
void Replace(net::AbstractConnectorState& state, Arguments&&... arguments) {
    state.NetworkConnector().ConnectorStateNext(
        state, std::make_shared<Next>(std::forward<Arguments>(arguments)...));
}

}  // namespace zarn::view
