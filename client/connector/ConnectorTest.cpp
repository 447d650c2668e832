/*
 * Tests the connector and its states against a local server, driving everything by hand, one frame
 * at a time. NotingState records its callbacks in a list shared by the fixture, so a test can
 * compare the exact order across several states. Restore and the time synchronizers exchange real
 * messages with the server, and RunFrame pumps these before it runs the loop. Tests that change
 * static data, such as the connectivity host or the server time, put it back before they end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestApp.h"
#include "client/connector/SessionRestore.h"
#include "client/connector/TimeSynchronizer.h"
#include "client/connector/testing/TestSession.h"
#include "core/time/ClockSkip.h"
#include "core/time/TimeUtils.h"
#include "platform/testing/TestHttpServer.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using Notes = std::vector<std::string>;

// Writes each noted callback as "name what", for example "base off", into a list that outlives the
// state.
struct NotingState : AbstractConnectorState {
    NotingState(std::string name, Notes& notes) : Name(std::move(name)), Noted(notes) {}

    std::string StateToString() const override { return Name; }
    // The name alone chooses the layer, so State("background") makes a state that lies below the
    // others.
    bool IsBackground() const override { return Name == "background"; }
    void OnStart() override {
        Note("start");
        // Runs after the note, so a test can close the state or throw from within its start.
        if (AtStart) AtStart();
    }
    void OnEnd() override { Note("end"); }
    void OnActivate() override { Note("on"); }
    void OnDeactivate() override { Note("off"); }
    void Update() override {}
    void OnNetworkEvent(NetworkEventType type) override { Note(EnumText(type)); }
    void OnApplicationEvent(ApplicationEvent event) override { Note(EnumText(event)); }
    void Note(std::string_view what) { Noted.push_back(fmt::format("{} {}", Name, what)); }

    std::string Name;
    Notes& Noted;
    std::function<void()> AtStart;
};

// A session restore that reports through a string: "restored", or the name of the error it ended
// with. The string has to outlive the state.
class Restore : public CSAbstractSessionRestore<SessionRestoreRequest, SessionRestoreAnswer> {
 public:
    Restore(int port, std::string& outcome)
        : CSAbstractSessionRestore(
              SessionRestoreReason::Unknown, [&outcome] { outcome = "restored"; },
              std::make_shared<SentEvents>(), std::nullopt),
          m_port(port),
          m_outcome(outcome) {}

 private:
    struct Receiver : CSAbstractSessionRestoreAnswerReceiver {
        using CSAbstractSessionRestoreAnswerReceiver::CSAbstractSessionRestoreAnswerReceiver;
        void SendRequest() override { SendRequestMessageAsync(New<SessionRestoreRequest>()); }
        ConnectorStateErrors SessionRestoreAnswerDenied(SessionRestoreAnswer&) override {
            return ConnectorStateErrors::Denied;
        }
    };

    NetworkAddress ServerAddress() const override { return {"127.0.0.1", m_port}; }
    int GetSessionRestoreAttemptCount() const override { return 2; }
    std::string GetFailedErrorDescription() const override { return "Lost"; }
    std::shared_ptr<AbstractConnectorState> CreateSessionRestoreAnswerReceiver(
        Completed onCompleted, RequestFailedDelegate onFailed) override {
        return std::make_shared<Receiver>(Reason(), onCompleted, onFailed);
    }
    std::shared_ptr<IGUIManagedWindowHandle> WaitingWindowShowImpl() override { return nullptr; }
    void ReloginWindowShowImpl(ConnectorStateErrors error, const std::string&) override {
        m_outcome = EnumText(error);
    }

    const int m_port;
    std::string& m_outcome;
};

/// A component is made without arguments.
struct SceneConnector : TestConnector {
    static inline net::Network* Connection = nullptr;
    SceneConnector() : TestConnector(*Connection) {}
};

class ConnectorTest : public testing::Test {
 protected:
    ConnectorTest() {
        App.Services.Start();
        Client.Login();
        // Must be set before AddComponent, because the constructor of SceneConnector dereferences
        // it.
        SceneConnector::Connection = &Client.Connection;
        Connector = &SceneObject::Create("Connector").AddComponent<SceneConnector>();
        App.Platform.Loop.RunFrame();
        Connector->ConnectorStateAdd(Base);
        // Drops what the base state noted while it was being added, so that every test begins with
        // an empty list.
        Noted.clear();
    }
    ~ConnectorTest() override {
        // Done in the destructor's body, while Client and App still exist; members are destroyed
        // only after it.
        Connector->Object().Destroy();
        App.Platform.Loop.RunFrame();
    }

    std::shared_ptr<NotingState> State(std::string name) {
        return std::make_shared<NotingState>(std::move(name), Noted);
    }
    // Empties the list as well, so the next check sees just what has happened since.
    Notes Taken() { return std::exchange(Noted, {}); }
    void RunFrame() {
        // Waiting briefly for a message keeps the loops of thousands of frames from racing ahead
        // of the server.
        Client.Connection.WaitForMessage(std::chrono::milliseconds(1));
        Client.Connection.ProcessingAllReceivedMessages();
        App.Platform.Loop.RunFrame();
    }
    std::string RunRestore(int port, const std::function<void()>& meanwhile = [] {}) {
        Outcome.clear();
        Connector->ConnectorStateAdd(std::make_shared<Restore>(port, Outcome));
        meanwhile();
        // The bound keeps a restore that gets stuck from hanging the test; the outcome is then
        // empty and fails the comparison.
        for (int i = 0; i < 10'000 && Outcome.empty(); ++i) RunFrame();
        return Outcome;
    }

    Silence m_silence;
    Notes Noted;
    std::string Outcome;
    LocalServer Server;
    TestClient Client{Server};
    TestApp App;
    TestConnector* Connector = nullptr;
    std::shared_ptr<NotingState> Base = State("base");
};

TEST_F(ConnectorTest, OnlyTheTopStateIsActiveAndAReplacementSkipsTheOneBelow) {
    const auto first = State("first"), second = State("second");
    Connector->ConnectorStateAdd(first);
    EXPECT_THAT(Taken(), ElementsAre("base off", "first start", "first on"));
    // A state that has been added is refused a second time, and the refusal leaves no note behind.
    EXPECT_THROW(Connector->ConnectorStateAdd(first), AssertException);
    // A background state just starts: it gets no "on", and "first" gets no "off".
    Connector->ConnectorStateAdd(State("background"));
    EXPECT_THAT(Taken(), ElementsAre("background start"));
    // The base gets no "on" between the two, which closing "first" and then adding "second" would
    // have caused.
    Connector->ConnectorStateNext(*first, second);
    EXPECT_THAT(Taken(), ElementsAre("first off", "first end", "second start", "second on"));
    Connector->ConnectorStateClose(*second);
    // The second close of the same state is without effect, so the notes hold one "off" and one
    // "end".
    Connector->ConnectorStateClose(*second);
    EXPECT_THAT(Taken(), ElementsAre("second off", "second end", "base on"));
}

TEST_F(ConnectorTest, AStateMayEndAndThrowWhileItStarts) {
    const auto brief = State("brief");
    brief->AtStart = [&] {
        Connector->ConnectorStateClose(*brief);
        // The exception must not leave ConnectorStateAdd, or the test would end here. As the state
        // has closed before it became active, it gets neither "on" nor "off".
        throw HVException("Broken");
    };
    Connector->ConnectorStateAdd(brief);
    EXPECT_THAT(Taken(), ElementsAre("base off", "brief start", "brief end", "base on"));
}

TEST_F(ConnectorTest, TheGravestEventOfAFrameArrivesOnceAndBeforeAPause) {
    using enum NetworkEventType;
    // The event expected below is the middle one of the three, so neither the first nor the last
    // to come decides.
    for (const NetworkEventType type : {ConnectionError, SerializationError, SocketError})
        Connector->OnNetworkEvent(type, NetworkSocketErrors::SOCKET_ERROR_FAILED);
    Connector->OnPause();
    // Pausing twice is noted once. Both the event and the pause wait for the frame, while the
    // resume below arrives without one.
    Connector->OnPause();
    RunFrame();
    Connector->OnResume();
    EXPECT_THAT(Taken(), ElementsAre("base SerializationError", "base Pause", "base Resume"));
    EXPECT_EQ(Connector->SessionStatus(), SessionEventType::NetworkError);
}

TEST_F(ConnectorTest, ASessionThatOnlyEverGetsRestoredIsGivenUp) {
    // Three restores in a row pass, and the fourth is refused because no other message came
    // between them.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(RunRestore(Server.Port()), "restored");
    EXPECT_EQ(Connector->SessionStatus(), SessionEventType::SessionRestored);
    EXPECT_EQ(RunRestore(Server.Port()), "EmptySessionRestoreAttemptCountExceeded");
}

TEST_F(ConnectorTest, ARestoreOutlivesAPauseWheneverThatComes) {
    TestHttpServer internet;
    // Answers the connectivity check locally, so the result does not depend on the internet access
    // of the machine.
    internet.Answers["/generate_204"] = {.Status = "204 No Content"};
    const std::string before =
        std::exchange(ClientConfigurationStatic::ConnectivityCheckHost, internet.Url(""));
    // The pause comes before the first frame of the restore, after one frame, or after three, and
    // so hits different steps of it.
    for (const int frames : {0, 1, 3}) {
        const auto pause = [&] {
            for (int i = 0; i < frames; ++i) RunFrame();
            Connector->OnPause();
            RunFrame();
            Connector->OnResume();
        };
        EXPECT_EQ(RunRestore(Server.Port(), pause), "restored") << frames;
    }
    ClientConfigurationStatic::ConnectivityCheckHost = before;
}

TEST_F(ConnectorTest, ARealMessageBetweenRestoresKeepsTheSession) {
    // Five rounds are more than the three that pass in a row without a message, so the message in
    // between must reset the count.
    for (int i = 0; i < 5; ++i) {
        ASSERT_EQ(RunRestore(Server.Port()), "restored");
        bool hasCome = false;
        const Subscription listening = Client.Connection.Dispatcher().Subscribe<OnlineProfileAnswer>(
            [&](OnlineProfileAnswer&) { hasCome = true; });
        const auto message = New<OnlineProfileAnswer>();
        message->Status = OnlineProfileAnswer::STATUS_ALREADY_ONLINE;
        Server.Send(message);
        // The next restore may begin only once the client has handled the message, not merely when
        // the server has sent it.
        ASSERT_TRUE(Client.WaitUntil([&] { return hasCome; }));
    }
}

TEST_F(ConnectorTest, AClockIsNotSetByALineThatStoodStill) {
    constexpr std::int64_t kServerTime = 1'000'000'000;
    std::int64_t wayThere = 0, wayBack = 0;  // what the line takes, beside the moment that it really does
    Server.Answer<TimeSyncRequest>([&](TimeSyncRequest& request) {
        const std::int64_t now = TimeUtils::GetMilliTicks() + kServerTime;
        const auto answer = New<TimeSyncAnswer>();
        answer->RequestId = request.RequestId;
        // The stamps pretend that the request took longer to arrive and that the answer left
        // earlier. With 4000 there and 500 back, receiving lies 4500 after sending, which makes
        // the round trip look 4500 longer.
        answer->ReceiveTimestamp = now + wayThere;
        answer->SendTimestamp = now - wayBack;
        return answer;
    });
    const auto measure = [&](std::int64_t there, std::int64_t back) {
        wayThere = there, wayBack = back;
        bool isDone = false;
        Connector->ConnectorStateAdd(std::make_shared<CSOnceOnlyTimeSynchronizer>(
            true, std::make_shared<SentEvents>(), [&] { isDone = true; },
            [&](auto...) { ADD_FAILURE() << "It failed"; }));
        for (int i = 0; i < 10'000 && !isDone; ++i) RunFrame();
        return TimeUtils::GetServerTime();
    };
    // An undelayed measurement gives the difference that the delayed ones are compared with.
    const std::int64_t known = measure(0, 0).DiffTime;
    for (const auto& [there, back] : {std::pair(4000, 500), std::pair(500, 4000)}) {
        const TimeUtils::ServerTime time = measure(there, back);
        // The slow measurement must leave the difference exactly as it was, although its ping is
        // still recorded.
        EXPECT_EQ(time.DiffTime, known);
        EXPECT_GE(time.Ping, 2000);
    }
    // The stamps lie 1000 and 0 ahead, 500 on average, so a measurement that is accepted must
    // lower DiffTime by more than 200.
    EXPECT_LT(measure(1000, 0).DiffTime, known - 200) << "A line that is merely slow may set it";
    TimeUtils::ClearServerTime();
}

TEST_F(ConnectorTest, ADeviceThatHasSleptComparesItsClockAtOnce) {
    // The server still answers when this test has ended.
    const auto isAsked = std::make_shared<std::atomic<bool>>(false);
    Server.Answer<TimeSyncRequest>([isAsked](TimeSyncRequest& request) {
        *isAsked = true;
        const auto answer = New<TimeSyncAnswer>();
        answer->RequestId = request.RequestId;
        return answer;
    });
    // Skipped before the synchronizer is added, so it sees no jump at first. Taking the skip back
    // later lets the ticks fall a minute behind the date, and leaves nothing skipped for other
    // tests.
    TimeUtils::Skip(1min);
    constexpr std::int64_t kHour = 3'600'000;
    Connector->ConnectorStateAdd(std::make_shared<CSPeriodicTimeSynchronizer>(
        /*isApplySynchronization=*/false, kHour, std::make_shared<SentEvents>()));
    // With a period of an hour no request is due in these frames, so the one awaited below can
    // only come from the jump.
    for (int i = 0; i < 500; ++i) RunFrame();
    EXPECT_FALSE(*isAsked);
    TimeUtils::Skip(-1min);  // the date has gone on without the ticks
    for (int i = 0; i < 10'000 && !*isAsked; ++i) RunFrame();
    EXPECT_TRUE(*isAsked);
}

}  // namespace
}  // namespace zarn::net
