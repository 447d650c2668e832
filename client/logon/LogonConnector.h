#pragma once
#include "client/connector/MenuConnector.h"

namespace zarn::net {

class CSLogonManager;

/// The connector of the logon scene. A session that breaks here is not restored: the logon begins again.
class ClientLogonNetworkConnector final : public AbstractClientMenuNetworkConnector {
 public:
    struct Needs {
        std::shared_ptr<CSLogonManager> Logon;
        std::shared_ptr<net::Network> Network;
        std::shared_ptr<IUIWindowManager> Windows;
        std::shared_ptr<UIWaitingWindow> WaitingWindow;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    void Construct(Needs needs) { m = std::move(needs); }

    net::Network& Network() override { return *m.Network; }
    void ToSessionRestore(SessionRestoreReason reason, Completed onCompleted) override;
    IDialogWindowUIService& DialogWindowUIService() override { return *m.Dialogs; }
    IUIWindowManager* WindowManager() override { return m.Windows.get(); }
    UIWaitingWindow* WaitingWindow() override { return m.WaitingWindow.get(); }
    /// The scene shows one all the time.
    UILoadingWindow* CreateLoadingWindow(LoadingWindowType) override { return nullptr; }

 private:
    bool IsSaveApplicationLastStatusAllowed() const override { return false; }
    void OnFirstFrame() override;

    Needs m;
};

}  // namespace zarn::net
