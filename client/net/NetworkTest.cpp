/*
 * Tests the client's Network over a real loopback socket, with LocalServer as the peer and
 * TestClient doing by hand what connecting, logging in and restoring take. The server answers on
 * its own thread, whereas answers reach their handlers while a test processes messages, through
 * Ask, WaitUntil or ProcessingAllReceivedMessages. The fixture's server echoes the command of a
 * UniversalDebugRequest, so the text tells which request an answer belongs to. Slow writes, raw
 * bytes and cuts are ordered from the server, before or after the login depending on whether the
 * handshake is to suffer them too.
 */
#include "client/net/Network.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/net/TestClient.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;
using Status = SendMessageResultStatus;

// DES, which TestClient::Login encrypts with, takes a key of exactly eight bytes.
const Bytes kKey{1, 2, 3, 4, 5, 6, 7, 8};

Ref<UniversalDebugRequest> Request(std::string text) {
    const auto request = New<UniversalDebugRequest>();
    request->Command = std::move(text);
    return request;
}

class NetworkTest : public testing::Test {
 protected:
    // The handler runs on the server's thread, so a test should read Handled only once the answers
    // it waits for have arrived.
    NetworkTest() {
        Server.Answer<UniversalDebugRequest>([this](UniversalDebugRequest& request) {
            Handled.push_back(request.Command.Str());
            const auto answer = New<UniversalDebugAnswer>();
            answer->Message = request.Command;
            return answer;
        });
    }

    // The order matters, since members are destroyed from the last to the first: the client goes
    // while its server still lives, and the log stays silent until both are gone.
    Silence m_silence;
    std::vector<std::string> Handled;  // by the server, whose destructor ends its thread
    LocalServer Server;
    TestClient Client{Server};
};

TEST_F(NetworkTest, ARequestGetsItsAnswer) {
    // The server needs the key before the login, because its encryption begins with the client's
    // welcome. Login installs the same key on the client once the WelcomeMessage has arrived.
    Server.SetSessionKey(kKey);
    ASSERT_TRUE(Client.Login(kKey));
    // Five letters but seven bytes in UTF-8, so a length counted in characters would show up as a
    // damaged text.
    const Ref<UniversalDebugAnswer> answer = Client.Ask<UniversalDebugAnswer>(Request("Größe"));
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->Message, "Größe");
    EXPECT_GE(answer->Meta->EndReceivingTimestamp, answer->Meta->StartReceivingTimestamp);
    EXPECT_EQ(Client.Connection.LastSendedMessageClass(), &UniversalDebugRequest::Record);
}

TEST_F(NetworkTest, FramesMayArriveByteByByte) {
    // Both directions are zipped and the server writes single bytes, so the client has to piece
    // together headers as well as payloads. The list belongs to NetworkSettings and not to one
    // connection, hence the reset at the end.
    NetworkSettings::SetZippedMessageTypes(
        {UniversalDebugAnswer::Record.Id, UniversalDebugRequest::Record.Id});
    Server.SetFaults({.BytesPerWrite = 1});
    ASSERT_TRUE(Client.Login());
    const std::string text(5000, 'x');
    EXPECT_EQ(Client.Ask<UniversalDebugAnswer>(Request(text))->Message, text);
    NetworkSettings::SetZippedMessageTypes({});
}

// Connect opens the socket but no session. The queued request therefore reports ConnectionError
// without being completed, while the blocking SendMessage returns with that status.
// SessionRestored then releases the waiting request, which ends as Delivered.
TEST_F(NetworkTest, WithoutASessionNumberedMessagesWait) {
    ASSERT_TRUE(Client.Connect());
    const auto waiting = Client.Connection.SendMessageAsync(Request("early"), nullptr);
    EXPECT_EQ(waiting->ResultStatus(), SendMessageAsyncResultStatus::ConnectionError);
    EXPECT_FALSE(waiting->IsCompleted());
    EXPECT_EQ(Client.Connection.SendMessage(New<ClientPausedNotification>(), 1s), Status::ConnectionError);
    Client.Connection.SessionRestored();
    EXPECT_TRUE(waiting->WaitForCompletion(5s));
    EXPECT_EQ(waiting->ResultStatus(), SendMessageAsyncResultStatus::Delivered);
}

// The fixture registers no answer to a LogoutRequest. SendMessageUnreliable is content once the
// message is sent, whereas SendMessage waits for more and runs out of its 20 ms.
TEST_F(NetworkTest, ASilentServerEndsABlockingSendingWithATimeout) {
    ASSERT_TRUE(Client.Login());
    EXPECT_EQ(Client.Connection.SendMessageUnreliable(New<LogoutRequest>(), 5s), Status::Sent);
    EXPECT_EQ(Client.Connection.SendMessage(New<LogoutRequest>(), 20ms), Status::Timeouted);
}

TEST_F(NetworkTest, AConnectionThatIsRefusedEndsInItsResult) {
    // A Network of its own, aimed at a port where nothing is expected to listen. After the refusal
    // it must look as if it had never connected.
    Network network("Main", {});
    const auto result = network.ConnectBegin("127.0.0.1", 1);
    while (!result->IsCompleted()) std::this_thread::yield();
    EXPECT_EQ(result->SocketErrorCode(), NetworkSocketErrors::ConnectionRefused);
    EXPECT_EQ(network.State(), NetworkState::None);
    EXPECT_EQ(network.TrueConnectionStatus(), NetworkConnectionStatus::SocketIsNull);
}

TEST_F(NetworkTest, EndsWithinASecondWhateverThePeerDoes) {
    ASSERT_TRUE(Client.Login());
    // The header announces 0x0400, that is 1024 bytes, and only three follow. The pause lets the
    // receiver get stuck in the payload, so Disconnect has to interrupt a read that is under way.
    Server.SendRaw(std::vector<std::uint8_t>{0, 0, 4, 0, 1, 2, 3});  // the rest of the frame never comes
    std::this_thread::sleep_for(20ms);
    const auto start = std::chrono::steady_clock::now();
    Client.Connection.Disconnect(NetworkDisconnectMode::WithExpectation);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
}

TEST_F(NetworkTest, ImpossibleFramesBreakTheConnection) {
    // The first two fail the length check in Receiver::ReceiveFrame, the others fail when the
    // payload is parsed. Both ways must end as a SerializationError.
    const std::vector<std::vector<std::uint8_t>> frames{
        {0xFF, 0xFF, 0xFF, 0xFF},                                // a negative length
        {0x7F, 0xFF, 0xFF, 0xFF},                                // two gigabytes
        {0, 0, 0, 2, 1, 2},                                      // no room for a type
        {0, 0, 0, 8, 0x7F, 0, 0, 0, 0, 0, 0, 4},                 // an unknown type
        {0, 0, 0, 9, 0, 0, 0, 100, 0, 0, 0, 4, 1},               // something behind the message
        {0, 0, 0, 12, 0, 0, 0, 100, 0x10, 0, 0, 0, 1, 2, 3, 4},  // a message that is longer than its frame
    };
    for (const std::vector<std::uint8_t>& frame : frames) {
        TestClient client(Server);
        // Atomic because the event comes from another thread: the polling loop below only sleeps
        // and processes no messages.
        std::atomic<NetworkEventType> event = NetworkEventType::None;
        const Subscription listening = client.Connection.NetworkEvent.Subscribe(
            [&event](NetworkEventType type, NetworkSocketErrors) { event = type; });
        ASSERT_TRUE(client.Connect());
        Client.Connection.SendMessageAsync(New<GreetingMessage>());
        // A welcome shows that the server is serving this client's connection before raw bytes are
        // written to it.
        while (!client.Ask<WelcomeMessage>(New<GreetingMessage>())) {
        }
        Server.SendRaw(frame);
        for (int i = 0; i < 5000 && event == NetworkEventType::None; ++i) std::this_thread::sleep_for(1ms);
        EXPECT_EQ(event, NetworkEventType::SerializationError) << testing::PrintToString(frame);
        client.Connection.Disconnect(NetworkDisconnectMode::Immediately);
    }
}

TEST_F(NetworkTest, LosesNothingOverFiftyLostConnections) {
    constexpr int kRequests = 10'000, kCuts = 50;
    ASSERT_TRUE(Client.Login());
    int answered = 0;
    std::vector<int> answers(kRequests);
    const Subscription listening =
        Client.Connection.Dispatcher().Subscribe<UniversalDebugAnswer>([&](UniversalDebugAnswer& answer) {
            ++answers[std::stoi(answer.Message.Str())];
            ++answered;
        });
    int cuts = 0;
    // Restoring can fail as well, so it is repeated until the connection stands. The counter
    // therefore holds attempts to restore, not broken connections.
    const auto keepConnected = [&] {
        for (; !Client.Connection.IsConnected(); ++cuts) Client.Restore();
    };
    for (int i = 0; i < kRequests; ++i) {
        if (i % (kRequests / kCuts) == 0) {
            // The answers so far are there; the next ones run into the cut.
            Client.WaitUntil([&] { return answered >= i; });
            // There are 200 requests between cuts, so i is 0, 200, 400 up to 9800 here and the
            // connection ends after 0, 4, 8 up to 196 more bytes, at another place in the stream
            // each time.
            Server.CutAfter(i / kCuts);
        }
        Client.Connection.SendMessageAsync(Request(std::to_string(i)));
        Client.Connection.ProcessingAllReceivedMessages();
        keepConnected();
    }
    while (answered < kRequests) {
        Client.WaitUntil([&] { return answered >= kRequests; });
        keepConnected();
    }
    EXPECT_GE(cuts, kCuts - 1);
    // A 0 would be a lost answer and a 2 a repeated one. The size of Handled checks the same for
    // the requests: sending again after a cut must not make the server act twice.
    EXPECT_THAT(answers, testing::Each(1));
    EXPECT_EQ(Handled.size(), kRequests);
}

}  // namespace
}  // namespace zarn::net
