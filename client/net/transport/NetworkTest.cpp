/*
 * Checks the client's connection against a server on loopback, from the login over loss and
 * restoring to the end. The fixture's server echoes the text of a request and notes it, so a test
 * can tell what arrived, how often and in which order. Tests then disturb the exchange with
 * faults, raw bytes, cuts or a handler that hangs, and look at results, events and states.
 * Incoming messages reach their listeners only while the test's own thread processes them, which
 * is why waiting goes through the client.
 */
#include "client/net/transport/Network.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <random>

#include "client/net/testing/TestClient.h"
#include "core/logging/HVLogger.h"
#include "shared/protocol/session/DebugMessages.h"
#include "shared/wire/frames/NetworkSocket.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;

const Bytes kKey{1, 2, 3, 4, 5, 6, 7, 8};

Ref<UniversalDebugRequest> Request(std::string text) {
    const auto request = New<UniversalDebugRequest>();
    request->Command = std::move(text);
    return request;
}

class NetworkTest : public testing::Test {
 protected:
    using Status = SendMessageResultStatus;

    NetworkTest() {
        Server.Answer<UniversalDebugRequest>([this](UniversalDebugRequest& request) {
            Handled.push_back(request.Command.Str());
            const auto answer = New<UniversalDebugAnswer>();
            answer->Message = request.Command;
            return answer;
        });
    }

    Silence m_silence;
    std::vector<std::string> Handled;  // by the server, whose destructor ends its thread
    LocalServer Server;
    // Declared last and so destroyed first, while the server still runs.
    TestClient Client{Server};
};

TEST_F(NetworkTest, ARequestGetsItsAnswer) {
    Server.SetSessionKey(kKey);
    ASSERT_TRUE(Client.Login(kKey));
    // Two of the five letters lie outside ASCII, so the text has seven bytes in UTF-8, and a
    // mix-up of letters and bytes would show.
    const Ref<UniversalDebugAnswer> answer = Client.Ask<UniversalDebugAnswer>(Request("Größe"));
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->Message, "Größe");
    EXPECT_GE(answer->Meta->EndReceivingTimestamp, answer->Meta->StartReceivingTimestamp);
    EXPECT_EQ(Client.Connection.LastSendedMessageClass(), &UniversalDebugRequest::Record);
}

TEST_F(NetworkTest, FramesMayArriveByteByByte) {
    // This setting is static and would reach into later tests, hence the reset at the end.
    NetworkSettings::SetZippedMessageTypes(
        {UniversalDebugAnswer::Record.Id, UniversalDebugRequest::Record.Id});
    // Even the length of a frame now comes in pieces, so the receiver has to put together every
    // part of it.
    Server.SetFaults({.BytesPerWrite = 1});
    ASSERT_TRUE(Client.Login());
    const std::string text(5000, 'x');
    EXPECT_EQ(Client.Ask<UniversalDebugAnswer>(Request(text))->Message, text);
    NetworkSettings::SetZippedMessageTypes({});
}

TEST_F(NetworkTest, WithoutASessionNumberedMessagesWait) {
    ASSERT_TRUE(Client.Login());
    Client.Connection.SessionBroken();
    const auto waiting = Client.Connection.SendMessageAsync(Request("early"), nullptr);
    // The status tells how things stand, not that they are over: the request reports an error, yet
    // stays queued and becomes Delivered once the session is back.
    EXPECT_EQ(waiting->ResultStatus(), SendMessageAsyncResultStatus::ConnectionError);
    EXPECT_FALSE(waiting->IsCompleted());
    EXPECT_EQ(Client.Connection.SendMessage(New<ClientPausedNotification>(), kTestPatience),
              Status::ConnectionError);
    Client.Connection.SessionRestored();
    EXPECT_TRUE(waiting->WaitForCompletion(kTestPatience));
    EXPECT_EQ(waiting->ResultStatus(), SendMessageAsyncResultStatus::Delivered);
}

TEST_F(NetworkTest, ANewConnectionDoesNotBeginWithWhatTheLastOneLeftUnsaid) {
    ASSERT_TRUE(Client.Login());
    int restores = 0;
    Server.Answer<SessionRestoreRequest>([&restores](SessionRestoreRequest&) {
        ++restores;
        return New<SessionRestoreAnswer>();
    });
    Client.Connection.Disconnect(NetworkDisconnectMode::Immediately);
    // Queued without a connection. Unlike the request in the test above, it must not go out later,
    // since a restoring belongs to the connection it was meant for.
    const auto unsaid = Client.Connection.SendMessageAsync(New<SessionRestoreRequest>(), nullptr);
    ASSERT_TRUE(Client.Restore());
    // The one is that of Restore itself; a second would be the request left over from before.
    EXPECT_EQ(restores, 1);
    EXPECT_EQ(unsaid->ResultStatus(), SendMessageAsyncResultStatus::ConnectionError);
}

TEST_F(NetworkTest, ASilentServerEndsABlockingSendingWithATimeout) {
    ASSERT_TRUE(Client.Login());
    // Being written is enough here, while the next call waits for a confirmation that does not
    // come and gives up after 20 milliseconds.
    EXPECT_EQ(Client.Connection.SendMessageUnreliable(New<LogoutRequest>(), kTestPatience), Status::Sent);
    EXPECT_EQ(Client.Connection.SendMessage(New<LogoutRequest>(), 20ms), Status::Timeouted);
}

TEST_F(NetworkTest, ADisconnectionInGoodOrderSendsWhatIsQueued) {
    ASSERT_TRUE(Client.Login());
    for (int i = 0; i < 100; ++i) Client.Connection.SendMessageAsync(Request("last"));
    const auto last = Client.Connection.SendMessageAsync(New<ClientPausedNotification>(), nullptr);
    Client.Connection.Disconnect(NetworkDisconnectMode::WithExpectation);
    // Read right after Disconnect, without waiting: the call has to write out the queue before it
    // returns.
    EXPECT_EQ(last->ResultStatus(), SendMessageAsyncResultStatus::Sent);
    EXPECT_EQ(Client.Connection.State(), NetworkState::None);
}

TEST_F(NetworkTest, AnIdleConnectionSendsHeartbeatsThatAreNoActivityOfTheServer) {
    TestClient client(Server, {.HeartbeatTimeout = 10});
    ASSERT_TRUE(client.Login());
    const std::int64_t lastReceived = client.Connection.TimeLastReceiverActivity();
    std::this_thread::sleep_for(100ms);
    // The time must stand still over the sleep, though heartbeats go out meanwhile. Only the real
    // answer below moves it, and then by at least the 100 milliseconds slept.
    EXPECT_EQ(client.Connection.TimeLastReceiverActivity(), lastReceived);
    EXPECT_TRUE(client.Ask<UniversalDebugAnswer>(Request("still there")));
    EXPECT_GE(client.Connection.TimeLastReceiverActivity(), lastReceived + 100);
}

TEST_F(NetworkTest, TheRarerItsHeartbeatsTheLongerAConnectionOutlastsADeadLine) {
    // Shared with the handler, which the server keeps after the test's body has ended; a plain
    // local would be gone by then.
    const auto isStuck = std::make_shared<std::atomic<bool>>();
    Server.Answer<UniversalDebugRequest>([isStuck](UniversalDebugRequest&) {
        while (*isStuck) std::this_thread::sleep_for(1ms);  // and reads nothing
        return nullptr;
    });
    std::string noise(30'000, ' ');  // does not become small on its way
    // Draws from 64 characters, so each carries six bits and packing can save about a quarter at
    // best. The generator has its default seed, which makes the noise the same in each run.
    std::ranges::generate(noise, [chance = std::minstd_rand()]() mutable { return '0' + chance() % 64; });
    for (const int heartbeatTimeout : {10, 1000}) {
        TestClient client(Server, {.HeartbeatTimeout = heartbeatTimeout});
        ASSERT_TRUE(client.Login());
        *isStuck = true;
        // About nine million characters, meant to be more than the buffers between both ends take
        // while the server reads nothing, so that the sending gets stuck.
        for (int i = 0; i < 300; ++i) client.Connection.SendMessageAsync(Request(noise));
        std::this_thread::sleep_for(1500ms);
        const bool isThere = client.Connection.TrueConnectionStatus() == NetworkConnectionStatus::Connected;
        EXPECT_EQ(isThere, heartbeatTimeout == 1000);
        *isStuck = false;
    }
}

TEST_F(NetworkTest, ASecondConnectingLeavesTheConnectionAlone) {
    ASSERT_TRUE(Client.Login());
    const auto second = Client.Connection.ConnectBegin("localhost", Server.Port());
    // Looked at without waiting, so the refusal has to be in the result when ConnectBegin returns.
    EXPECT_EQ(second->SocketErrorCode(), NetworkSocketErrors::SOCKET_ERROR_FAILED);
    EXPECT_TRUE(Client.Ask<UniversalDebugAnswer>(Request("still there")));
    EXPECT_EQ(Client.Connection.NetworkInfo()->RemoteEndPoint, (NetworkAddress{"127.0.0.1", Server.Port()}));
}

TEST_F(NetworkTest, ConnectingCanBeBrokenOff) {
    // A server whose queue is full lets nobody in. An address beyond this machine could be answered on the
    // way.
    const Descriptor listener = ListenOnLoopback();
    listen(listener.Get(), 0);
    const Stop stop;
    // Takes the place in the queue that a backlog of 0 still leaves on Linux. It has to stay open
    // until the end, or the next try could get in.
    const Descriptor queue = NetworkSocket::Connect("127.0.0.1", PortOf(listener), kTestPatience, stop);

    Network network("Main", {});
    const auto result = network.ConnectBegin("127.0.0.1", PortOf(listener));
    network.Disconnect(NetworkDisconnectMode::Immediately);
    // Disconnect itself ends the result, so whoever waits for it is not left hanging.
    EXPECT_TRUE(result->IsCompleted());
    EXPECT_FALSE(result->IsTrueConnected());
    EXPECT_EQ(network.State(), NetworkState::None);
}

TEST_F(NetworkTest, BelongsToItsThread) {
    // The client was made on the test's thread, so any other one is a stranger to it. The join
    // keeps Dispose from running beside these calls.
    std::thread([this] {
        EXPECT_THROW(Client.Connection.ProcessingAllReceivedMessages(), NetworkException);
        EXPECT_THROW(Client.Connection.Disconnect(NetworkDisconnectMode::Immediately), NetworkException);
    }).join();
    Client.Connection.Dispose();
    EXPECT_THROW(Client.Connection.SendMessageAsync(Request("too late")), ObjectDisposedException);
}

TEST_F(NetworkTest, AConnectionThatIsRefusedEndsInItsResult) {
    Network network("Main", {});
    // Relies on nobody listening on port 1 of this machine.
    const auto result = network.ConnectBegin("127.0.0.1", 1);
    while (!result->IsCompleted()) std::this_thread::yield();
    EXPECT_EQ(result->SocketErrorCode(), NetworkSocketErrors::ConnectionRefused);
    EXPECT_EQ(network.State(), NetworkState::None);
    EXPECT_EQ(network.TrueConnectionStatus(), NetworkConnectionStatus::SocketIsNull);
}

TEST_F(NetworkTest, EndsLongBeforeTheTimeForAFrameIsUpWhateverThePeerDoes) {
    ASSERT_TRUE(Client.Login());
    // The length promises 1024 bytes and three follow, so the receiver is in the middle of a frame
    // when the disconnecting begins.
    Server.SendRaw(std::vector<std::uint8_t>{0, 0, 4, 0, 1, 2, 3});  // the rest of the frame never comes
    // Gives the receiver time to read the beginning and to wait for the rest.
    std::this_thread::sleep_for(20ms);
    const auto start = std::chrono::steady_clock::now();
    Client.Connection.Disconnect(NetworkDisconnectMode::WithExpectation);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 10s);
}

TEST_F(NetworkTest, ImpossibleFramesBreakTheConnection) {
    // A frame begins with its length in four bytes, highest first, which does not count itself: 0,
    // 0, 0, 9 stands before nine bytes. The first two rows are wrong by their length alone, so
    // nothing needs to follow.
    const std::vector<std::vector<std::uint8_t>> frames{
        {0xFF, 0xFF, 0xFF, 0xFF},                                // a negative length
        {0x7F, 0xFF, 0xFF, 0xFF},                                // two gigabytes
        {0, 0, 0, 2, 1, 2},                                      // no room for a type
        {0, 0, 0, 8, 0x7F, 0, 0, 0, 0, 0, 0, 4},                 // an unknown type
        {0, 0, 0, 9, 0, 0, 0, 100, 0, 0, 0, 4, 1},               // something behind the message
        {0, 0, 0, 12, 0, 0, 0, 100, 0x10, 0, 0, 0, 1, 2, 3, 4},  // a message that is longer than its frame
    };
    for (const std::vector<std::uint8_t>& frame : frames) {
        // Each frame costs the connection, so each one gets a new login.
        ASSERT_TRUE(Client.Login());
        Server.SendRaw(frame);
        EXPECT_EQ(Client.WaitForLoss(), NetworkEventType::SerializationError)
            << testing::PrintToString(frame);
        Client.Connection.Disconnect(NetworkDisconnectMode::Immediately);
    }
}

TEST_F(NetworkTest, FramesOutOfTheirOrderBreakTheConnectionAndNothingElse) {
    for (const LocalServer::Faults faults :
         {LocalServer::Faults{.RepeatsFrames = true}, {.SwapsFrames = true}}) {
        Handled.clear();
        ASSERT_TRUE(Client.Login());
        ASSERT_TRUE(Client.Ask<UniversalDebugAnswer>(Request("0")));  // sets the numbers going
        std::vector<std::string> answers;
        // Begins after the answer to "0" has come, so only the other two are collected.
        const Subscription listening = Client.Connection.Dispatcher().Subscribe<UniversalDebugAnswer>(
            [&answers](UniversalDebugAnswer& answer) { answers.push_back(answer.Message.Str()); });
        Server.SetFaults(faults);
        for (const char* text : {"1", "2"}) Client.Connection.SendMessageAsync(Request(text));
        EXPECT_EQ(Client.WaitForLoss(), NetworkEventType::SerializationError);
        // Must come before the restoring, or the new connection would suffer the same faults.
        Server.SetFaults({});
        ASSERT_TRUE(Client.Restore());
        Client.WaitUntil([&answers] { return answers.size() == 2; });
        // Each text stands here and in Handled exactly once and in order: what was repeated or
        // swapped is neither lost nor handled twice.
        EXPECT_THAT(answers, testing::ElementsAre("1", "2"));
        EXPECT_THAT(Handled, testing::ElementsAre("0", "1", "2"));
        Client.Connection.Disconnect(NetworkDisconnectMode::Immediately);
    }
}

TEST_F(NetworkTest, TheLastWordOfAServerIsHeardBeforeTheConnectionCountsAsLost) {
    ASSERT_TRUE(Client.Login());
    Server.Send(New<GoToRelogin>(GoToReloginReason::ShutdownService));
    Server.CutAfter(0);
    Server.SendRaw(std::vector<std::uint8_t>{0});
    while (Client.Connection.IsConnected()) std::this_thread::yield();
    // The end of the receiving raises no event by itself, and the message that came before it
    // still waits to be processed. Only the sending below brings the loss to light.
    EXPECT_EQ(Client.Loss(), NetworkEventType::None);
    EXPECT_TRUE(Client.Connection.ProcessingAllReceivedMessages());

    Client.Connection.SendMessageAsync(Request("too late"));
    EXPECT_EQ(Client.WaitForLoss(), NetworkEventType::ConnectionError);
}

TEST_F(NetworkTest, AFloodOfMessagesLeavesTheFramesTheirTime) {
    constexpr int kCount = 100;
    ASSERT_TRUE(Client.Login());
    int handled = 0;
    const Subscription slow =
        Client.Connection.Dispatcher().Subscribe<UniversalDebugAnswer>([&](UniversalDebugAnswer&) {
            ++handled;
            std::this_thread::sleep_for(2ms);
        });
    for (int i = 0; i < kCount; ++i) Server.Send(New<UniversalDebugAnswer>());
    // Serves as a mark: once it is the last message received, the hundred before it have come in
    // as well, and the processing starts with a full queue.
    Server.Send(New<GoToRelogin>(GoToReloginReason::ShutdownService));
    while (Client.Connection.LastReceivedMessageClass() != &GoToRelogin::Record) std::this_thread::yield();
    EXPECT_TRUE(Client.Connection.ProcessingAllReceivedMessages());
    // All hundred would take at least 200 milliseconds in one call. It has to return earlier and
    // leave the rest to later calls.
    EXPECT_LT(handled, kCount);
    EXPECT_TRUE(Client.WaitUntil([&] { return handled == kCount; }));
}

TEST_F(NetworkTest, LosesNothingOverFiftyLostConnections) {
    constexpr int kRequests = 10'000, kCuts = 50;
    ASSERT_TRUE(Client.Login());
    int answered = 0;
    // Counts the answers to each request by its number: 0 would be a loss, 2 a repetition.
    std::vector<int> answers(kRequests);
    const Subscription listening =
        Client.Connection.Dispatcher().Subscribe<UniversalDebugAnswer>([&](UniversalDebugAnswer& answer) {
            ++answers[std::stoi(answer.Message.Str())];
            ++answered;
        });
    // Atomic because the event is raised on the connection's own threads, unlike the two counters
    // above, which change while this thread processes messages.
    std::atomic<int> corruptions = 0;
    const Subscription events =
        Client.Connection.NetworkEvent.Subscribe([&](NetworkEventType type, NetworkSocketErrors) {
            if (type == NetworkEventType::SerializationError) ++corruptions;
        });
    int losses = 0;
    const auto keepConnected = [&] {
        // Goes on until a restoring holds, since the new connection may be lost as well. Each
        // round counts, so there can be more losses than cuts.
        for (; Client.IsLost(); ++losses) Client.Restore();
    };
    const auto waitForAnswers = [&](int count) {
        while (!Client.WaitUntil([&] { return answered >= count; })) keepConnected();
    };
    for (int i = 0; i < kRequests; ++i) {
        // True for every 200th request, 50 times in all. The limit of the cut is 0 at first, 4 at
        // request 200 and 196 at request 9800, so the connection breaks at a different point each
        // time.
        if (i % (kRequests / kCuts) == 0) {
            waitForAnswers(i);  // the next ones run into the cut
            Server.CutAfter(i / kCuts);
        }
        Client.Connection.SendMessageAsync(Request(std::to_string(i)));
        Client.Connection.ProcessingAllReceivedMessages();
        keepConnected();
    }
    waitForAnswers(kRequests);
    EXPECT_GE(losses, kCuts);
    // A frame that is cut off must count as a lost connection, not as a damaged message.
    EXPECT_EQ(corruptions, 0);
    EXPECT_THAT(answers, testing::Each(1));
    EXPECT_EQ(Handled.size(), kRequests);
}

TEST_F(NetworkTest, TheAddressIsTheResolvedOne) {
    Network network("Main", {});
    const auto result = network.ConnectBegin("LOCALHOST", Server.Port());
    while (!result->IsCompleted()) std::this_thread::yield();
    // The name was given in capitals, but what is kept is the IP address it led to.
    EXPECT_EQ(network.Address(), (NetworkAddress{"127.0.0.1", Server.Port()}));
}

TEST_F(NetworkTest, WhoeverReportsAnErrorOfConnectingMayAskTheConnection) {
    struct AskingLog : AbstractDebug {
        void Log(const LogEntry& entry) override {
            // Asks from within the logging. If the error were logged under a lock that State needs
            // too, this call would not come back.
            if (entry.Level >= DebugLevel::Error) Seen = Asked->State();
        }
        const Network* Asked = nullptr;
        std::optional<NetworkState> Seen;
    };
    static AskingLog log;  // the server's thread may be in it when the test ends
    ASSERT_TRUE(Client.Login());
    log.Asked = &Client.Connection;
    AbstractDebug& before = HVLogger::SetInstance(log);
    // The client is connected already, so this try fails and logs an error, while the state
    // remains that of the first connection.
    Client.Connection.ConnectBegin("localhost", Server.Port());
    HVLogger::SetInstance(before);
    EXPECT_EQ(log.Seen, NetworkState::Worked);
}

}  // namespace
}  // namespace zarn::net
