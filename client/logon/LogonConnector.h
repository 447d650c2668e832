#pragma once
#include "client/connector/MenuConnector.h"

namespace zarn::net {

class CSLogonManager;

/// The connector of the logon scene. A session that breaks here is not restored: the logon begins again.
class ClientLogonNetworkConnector final : public AbstractClientMenuNetworkConnector {
 public:
    TYPE_NAME("ClientLogonNetworkConnector")

    void Construct(std::shared_ptr<CSLogonManager> logon, std::shared_ptr<net::Network> network,
                   std::shared_ptr<IUIWindowManager> windowManager,
                   std::shared_ptr<UIWaitingWindow> waitingWindow,
                   std::shared_ptr<IDialogWindowUIService> dialogWindowUIService);

    net::Network& Network() override { return *m_network; }
    void ToSessionRestore(SessionRestoreReason reason, Completed onCompleted) override;
    IDialogWindowUIService& DialogWindowUIService() override { return *m_dialogWindowUIService; }
    IUIWindowManager* WindowManager() override { return m_windowManager.get(); }
    UIWaitingWindow* WaitingWindow() override { return m_waitingWindow.get(); }
    /// The scene shows one all the time.
    UILoadingWindow* CreateLoadingWindow(LoadingWindowType) override { return nullptr; }

 private:
    bool IsSaveApplicationLastStatusAllowed() const override { return false; }
    void OnFirstFrame() override;

    std::shared_ptr<CSLogonManager> m_logon;
    std::shared_ptr<net::Network> m_network;
    std::shared_ptr<IUIWindowManager> m_windowManager;
    std::shared_ptr<UIWaitingWindow> m_waitingWindow;
    std::shared_ptr<IDialogWindowUIService> m_dialogWindowUIService;
};

}  // namespace zarn::net
