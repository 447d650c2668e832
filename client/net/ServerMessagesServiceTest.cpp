/*
 * Tests ServerMessagesService over a real Network and LocalServer, with fakes for the connector,
 * the internet monitor and the waiting window. Time is driven by hand: RunUntilDone alternates
 * between processing received messages and running a frame of the FrameLoop, so timeouts of many
 * seconds pass quickly. The fakes record what the service asks of them, and the tests compare
 * these records with the outcome of the task that the caller holds. The constructor logs in first
 * and only then publishes the connector, so the service starts with a session in place.
 */
#include "client/net/ServerMessagesService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/net/TestClient.h"
#include "platform/tasks/FrameLoop.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

Ref<UniversalDebugRequest> Request(std::string text) {
    const auto request = New<UniversalDebugRequest>();
    request->Command = std::move(text);
    return request;
}

// Plays both the connector and its dialog service. Requests to restore, to reload and to show a
// message land in one Log, so a test can check their order across the two interfaces.
struct FakeConnector : AbstractClientNetworkConnector, IDialogWindowUIService {
    explicit FakeConnector(net::Network& network) : m_network(network) {}
    net::Network& Network() override { return m_network; }
    IDialogWindowUIService& DialogWindowUIService() override { return *this; }
    SessionEventType SessionStatus() const override { return Session; }
    ApplicationEvent ApplicationStatus() const override { return ApplicationEvent::Resume; }
    void ToSessionRestore(SessionRestoreReason reason) override {
        Log.push_back(fmt::format("restore {}", reason));
    }
    void ToReloading(LogoutReason reason) override { Log.push_back(fmt::format("reload {}", reason)); }
    std::int64_t LastActivityTime() const override { return 0; }
    int ReceiveMessageTimeout() const override { return 0; }
    int ReceiveMessageTimeoutInactivity() const override { return 0; }
    int LongReceiveMessageTimeout() const override { return 0; }
    void ShowMessage(LocalizationStringIds header, std::optional<LocalizationStringIds>,
                     std::function<void()> onContinue) override {
        // Logged before the callback runs, because the callback may lead to ToReloading, whose
        // entry has to come second. Calling it at once stands for a player who confirms
        // immediately.
        Log.push_back(fmt::format("dialog {}", static_cast<int>(header)));
        onContinue();
    }
    void ShowError(LocalizationStringIds, DomainEnum, std::uint16_t,
                   std::optional<LocalizationStringIds>) override {}

    SessionEventType Session = SessionEventType::SessionRestored;
    std::vector<std::string> Log;

 private:
    net::Network& m_network;
};

class ServerMessagesServiceTest : public testing::Test {
 protected:
    ServerMessagesServiceTest() {
        Server.Answer<UniversalDebugRequest>([this](UniversalDebugRequest& request) -> Ref<Message> {
            // No answer at all, which leaves the caller to its timeout.
            if (request.Command == "silence") return nullptr;
            const auto answer = New<UniversalDebugAnswer>();
            answer->Message = request.Command;
            // The counter rises only for this command, as the comparison before it decides first.
            // The first such request makes it 1 and is turned away; the second makes it 2 and is
            // confirmed.
            answer->Status = request.Command == "unavailable" && ++Unavailable == 1
                                 ? ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE
                                 : ConfirmationMessage::STATUS_CONFIRMED;
            return answer;
        });
        Client.Login();
        *Active = Connector;
    }

    /// Runs frames of a tenth of a second until the task has ended.
    template <class T>
    void RunUntilDone(const Task<T>& task) {
        // At most 2000 rounds of 100 ms, which is 200 seconds of frame time, though a round waits
        // no more than a millisecond for a message. The default timeout of 35 seconds is thus
        // reached after about 350 rounds.
        for (int i = 0; i < 2000 && !task.IsDone(); ++i) {
            Client.Connection.WaitForMessage(1ms);
            Client.Connection.ProcessingAllReceivedMessages();
            Loop.RunFrame(100ms);
        }
    }

    struct Monitor : IConnectionMonitorService {
        IReadOnlyReactiveProperty<MonitorConnectionStatus>& IsInternetAvailable() const override {
            return Status;
        }
        ReactiveProperty<MonitorConnectionStatus> Status{MonitorConnectionStatus::Connected};
    };
    // Count is the number of blocks still held: it falls when the returned subscription ends. The
    // subscription refers to this object, which must outlive it.
    struct Blocker : IBlockUIService {
        Subscription BlockUI(GUIWaitingWindowOptions) override {
            ++Count;
            return Subscription([this] { --Count; });
        }
        int Count = 0;
    };

    Silence m_silence;
    // Atomic, since the server's thread counts and the test reads. It is declared before Server so
    // that it outlives that thread.
    std::atomic<int> Unavailable = 0;
    FrameLoop Loop{FrameLoop::RealTime::Frames};
    LocalServer Server;
    TestClient Client{Server};
    std::shared_ptr<FakeConnector> Connector = std::make_shared<FakeConnector>(Client.Connection);
    std::shared_ptr<ActiveNetworkConnector> Active = std::make_shared<ActiveNetworkConnector>();
    std::shared_ptr<Monitor> Internet = std::make_shared<Monitor>();
    std::shared_ptr<Blocker> Window = std::make_shared<Blocker>();
    // Declared after everything it works with, so it is destroyed while the connection, the fakes
    // and the frame loop still exist.
    ServerMessagesService Service{Active, Internet, Window};
    IServerMessagesService& Messages = Service;
};

TEST_F(ServerMessagesServiceTest, GivesTheAnswerAndHoldsTheWaitingWindowUntilThen) {
    // The server echoes both requests, and the answer to the first must be passed over. The second
    // goes directly through the connection, which shows that the wait is bound to the predicate
    // and not to the request.
    const auto isSecond = [](UniversalDebugAnswer& answer) { return answer.Message == "second"; };
    const auto task = Messages.SendAndReceiveAsync<UniversalDebugAnswer>(Request("first"), {}, isSecond);
    Client.Connection.SendMessageAsync(Request("second"));
    // The window is already up when the call returns, before any frame has run.
    EXPECT_EQ(Window->Count, 1);
    RunUntilDone(task);
    EXPECT_EQ(task.Result()->Message, "second");
    EXPECT_EQ(Window->Count, 0);
}

TEST_F(ServerMessagesServiceTest, AsksAgainWhenTheServiceWasUnavailable) {
    const auto task =
        Messages.SendNotMandatoryAndReceiveAsync<UniversalDebugAnswer>(Request("unavailable"), {});
    RunUntilDone(task);
    EXPECT_TRUE(task.Result()->Confirm());
    // Exactly one repetition: the refused answer stays inside the service, and the task ends with
    // the confirmed one.
    EXPECT_EQ(Unavailable, 2);
}

TEST_F(ServerMessagesServiceTest, AMandatoryAnswerThatDoesNotComeLeadsBackToTheLogin) {
    // Five seconds are about 50 frames here. The service first asks for the session to be
    // restored, then tells the player, and reloads once the dialog is continued; the caller sees
    // nothing but a cancellation.
    const auto task = Messages.SendAndReceiveAsync<UniversalDebugAnswer>(Request("silence"), {}, nullptr, 5s);
    RunUntilDone(task);
    EXPECT_THROW(task.Result(), OperationCanceledException);
    EXPECT_THAT(Connector->Log, ElementsAre("restore MessageWasNotReceivedTooLong", "dialog 2426",
                                            "reload ConnectionTroubles"));
}

TEST_F(ServerMessagesServiceTest, ALostInternetEndsAWaitAndACheckPausesIt) {
    const auto task = Messages.ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}, nullptr, 1s);
    Internet->Status = MonitorConnectionStatus::Verifying;
    // Ten seconds of frames against a timeout of one: time spent while the internet is being
    // verified does not count.
    Loop.RunFrames(100, 100ms);
    EXPECT_FALSE(task.IsDone());
    Internet->Status = MonitorConnectionStatus::Disconnected;
    // No frame runs after the change of status, so the wait has to fail at the moment of the
    // disconnection.
    EXPECT_THROW(task.Result(), HVConnectionBrokenDuringReceiveMessageException);
}

TEST_F(ServerMessagesServiceTest, SubscriptionsMissNothingAndEndWithTheirToken) {
    CancellationTokenSource end;
    std::vector<std::string> heard;
    Messages.Subscribe<UniversalDebugAnswer>(
        [&](UniversalDebugAnswer& answer) { heard.push_back(answer.Message.Str()); }, end.Token());
    for (const char* text : {"1", "2", "3"}) Client.Connection.SendMessageAsync(Request(text));
    // Processes messages without running a frame, so the handler has to be called during the
    // processing itself.
    Client.WaitUntil([&] { return heard.size() == 3; });
    EXPECT_THAT(heard, ElementsAre("1", "2", "3"));
    end.Cancel();
    // Ask returns once its own subscription has received the answer, so the fourth message did
    // arrive and the cancelled handler was passed by.
    Client.Ask<UniversalDebugAnswer>(Request("4"));
    EXPECT_EQ(heard.size(), 3);
}

TEST_F(ServerMessagesServiceTest, DisposingEndsEveryWait) {
    const auto task = Messages.ReceiveNotMandatoryAsync<UniversalDebugAnswer>({});
    // The wait has an empty token and gets no message, so disposing is what ends it here. A wait
    // begun afterwards fails with a different exception, which tells a late call from an
    // interrupted one.
    Service.Dispose();
    EXPECT_THROW(task.Result(), OperationCanceledException);
    EXPECT_THROW(Messages.ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}).Result(),
                 ObjectDisposedException);
}

}  // namespace
}  // namespace zarn::net
