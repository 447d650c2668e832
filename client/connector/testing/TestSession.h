#pragma once
#include "client/connector/MenuConnector.h"
#include "client/connector/services/ServerMessagesService.h"
#include "client/gui/testing/TestDialogs.h"
#include "client/net/testing/TestClient.h"
#include "platform/tasks/FrameLoop.h"

// For tests of features: everything between a service of the client and its server, with real sockets.

namespace zarn::net {

/// Does nothing by itself and notes what it is told.
struct TestConnector : AbstractClientMenuNetworkConnector, TestDialogs {
    explicit TestConnector(net::Network& network) : m_network(network) {
        SetSessionStatus(SessionEventType::SessionRestored);
    }

    net::Network& Network() override { return m_network; }
    IDialogWindowUIService& DialogWindowUIService() override { return *this; }
    IUIWindowManager* WindowManager() override { return nullptr; }
    UIWaitingWindow* WaitingWindow() override { return nullptr; }
    UILoadingWindow* CreateLoadingWindow(LoadingWindowType) override { return nullptr; }
    void ToSessionRestore(SessionRestoreReason reason, Completed) override {
        Log.push_back(fmt::format("restore {}", reason));
    }
    void ToReloading(LogoutReason reason) override { Log.push_back(fmt::format("reload {}", reason)); }

 private:
    net::Network& m_network;
};

/// A client that is logged in. Give `Messages` to the service under test and tell `Server` what to answer:
///
///     class ShopTest : public testing::Test, protected net::TestSession {};
class TestSession {
 protected:
    struct Monitor : IConnectionMonitorService {
        IReadOnlyReactiveProperty<MonitorConnectionStatus>& IsInternetAvailable() const override {
            return Status;
        }
        ReactiveProperty<MonitorConnectionStatus> Status{MonitorConnectionStatus::Connected};
    };
    struct WaitingWindow : IBlockUIService {
        Subscription BlockUI(const UIWaitingWindowSetting&) override {
            ++Count;
            return Subscription([this] { --Count; });
        }
        int Count = 0;
    };

    TestSession() {
        Client.Login();
        *Active = Connector;
    }

    /// A tenth of a second of the client's time.
    void RunFrame() {
        Client.Connection.WaitForMessage(std::chrono::milliseconds(1));
        Client.Connection.ProcessingAllReceivedMessages();
        Loop.RunFrame(std::chrono::milliseconds(100));
    }
    template <class Condition>
    bool RunUntil(Condition condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) RunFrame();
        return condition();
    }
    /// Runs frames until the task has ended, and gives its result.
    template <class T>
    T RunToEnd(const Task<T>& task) {
        RunUntil([&task] { return task.IsDone(); });
        return task.Result();
    }

    Silence m_silence;
    FrameLoop Loop{FrameLoop::RealTime::Frames};
    LocalServer Server;
    TestClient Client{Server};
    std::shared_ptr<TestConnector> Connector = std::make_shared<TestConnector>(Client.Connection);
    std::shared_ptr<ActiveNetworkConnector> Active = std::make_shared<ActiveNetworkConnector>();
    std::shared_ptr<Monitor> Internet = std::make_shared<Monitor>();
    std::shared_ptr<WaitingWindow> Window = std::make_shared<WaitingWindow>();
    std::shared_ptr<IServerMessagesService> Messages =
        std::make_shared<ServerMessagesService>(Active, Internet, Window);
};

}  // namespace zarn::net
