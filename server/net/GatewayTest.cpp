/*
 * Tests the gateway over real sockets, with plain clients on one side and a service that notes
 * what reaches it on the other. The gateway's threads call the service with the lock held, so the
 * tests take the same lock whenever they touch its sessions. In each test the lock and the service
 * are declared before the gateway, and so outlive its threads.
 */
#include "server/net/Gateway.h"

#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/testing/DamagedBytes.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/session/DebugMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::server {
namespace {

/// Gives a session to whoever logs in.
class OpenHouse final : public Service {
 public:
    // The request has to be a LoginRequest, as its version map is read without a check. Sessions
    // are kept in the order of the logins, on which the tests rely when they pick one by its
    // index.
    void Open(Connection& connection, Message& request) override {
        connection.Named = Sessions.emplace_back(std::make_shared<Session>());
        connection.Named->WriteFor(As<LoginRequest>(request)->SerializationVersionMap);
        LoginAnswer answer;
        connection.Named->Attach(connection, request, answer);
    }
    void Handle(Session&, Message& message) override {
        // The gateway holds the lock during this sleep, so it stands for work that keeps all
        // others waiting.
        std::this_thread::sleep_for(TimeToAnswer);
        if (const auto* request = As<UniversalDebugRequest>(message)) Heard.push_back(request->Command.Str());
        ++Handled;
    }

    std::vector<std::shared_ptr<Session>> Sessions;
    std::vector<std::string> Heard;
    Milliseconds TimeToAnswer{0};
    std::atomic<int> Handled = 0;
};

TEST(Gateway, WhoHasBeenSilentForLongMakesRoom) {
    const Subscription clock([] { clockIsAhead = Milliseconds(0); });
    std::mutex lock;
    OpenHouse service;
    Gateway gateway(service, lock);
    std::list<PlainLine> guests;
    const auto enter = [&] {
        guests.emplace_back().Connect(gateway.Port());
        guests.back().Ask<LoginAnswer>(New<LoginRequest>());
    };
    // As many as the gateway takes. Each login waits for its answer, so session 0 belongs to the
    // first guest, session 1 to the second, and so on.
    for (int i = 0; i < 150; ++i) enter();
    clockIsAhead = std::chrono::seconds(10);
    // The first guest speaks after the clock has jumped, so his silence starts again while that of
    // the others is at least 10 seconds. That makes the second guest the one who has been silent
    // longest, and the first to go when 20 more come.
    guests.front().Ask<TimeSyncAnswer>(New<TimeSyncRequest>());
    for (int i = 0; i < 20; ++i) enter();
    guests.front().Ask<TimeSyncAnswer>(New<TimeSyncRequest>());
    const std::lock_guard guard(lock);
    EXPECT_FALSE(service.Sessions[1]->IsConnected());
    EXPECT_TRUE(service.Sessions.back()->IsConnected());
}

TEST(Gateway, WhoeverNeedsTheLockWaitsForFewOfAllWhoAsk) {
    constexpr int kLines = 30, kRequests = 20, kTimes = 10;
    std::mutex lock;
    OpenHouse service;
    service.TimeToAnswer = Milliseconds(2);
    Gateway gateway(service, lock);
    std::list<PlainLine> lines(kLines);
    for (PlainLine& line : lines) {
        line.Connect(gateway.Port());
        line.Ask<LoginAnswer>(New<LoginRequest>());
    }
    for (PlainLine& line : lines) {
        for (int i = 0; i < kRequests; ++i) line.Send(New<UniversalDebugRequest>());
    }
    int before = 0;  // how many of them
    for (int i = 0; i < kTimes; ++i) {
        std::this_thread::sleep_for(service.TimeToAnswer);
        // Read before the wait for the lock and once more when it is held, so the difference is
        // what was handled during the wait.
        const int handled = service.Handled;
        const std::lock_guard guard(lock);
        before += service.Handled - handled;
    }
    // The 600 requests take 1.2 seconds at the least. Had they run out, the waits would have been
    // short for want of rivals, and the next check would show nothing.
    EXPECT_LT(service.Handled, kLines * kRequests) << "they still ask";
    // Fewer than 5 requests on average may come before a thread that wants the lock, though 30
    // lines are asking.
    EXPECT_LT(before, kTimes * 5);
}

TEST(Gateway, WhoReadsNothingDoesNotFillTheMemory) {
    constexpr int kMessages = 4000;
    std::mutex lock;
    OpenHouse service;
    Gateway gateway(service, lock);
    PlainLine line;
    line.Connect(gateway.Port());
    line.Ask<LoginAnswer>(New<LoginRequest>());
    UniversalDebugAnswer news;
    // At one byte a character, 4000 of these make 120'000'000 bytes, more than the 67'108'864 that
    // an outbox may hold. Their number stays far below 20'000, so it is the size that has to end
    // the line.
    news.Message = std::string(30'000, 'x');
    for (int i = 0; i < kMessages; ++i) {
        const std::lock_guard guard(lock);
        service.Sessions[0]->SendAside(news);
    }
    // The client can still read what was sent before the cut; after that Next has to throw, before
    // all 4000 have come.
    EXPECT_ANY_THROW(for (int i = 0; i < kMessages; ++i) line.Next()) << "he gets all of it";
}

TEST(Gateway, AnOlderClientIsNotSentMessagesThatItDoesNotKnow) {
    std::mutex lock;
    OpenHouse service;
    Gateway gateway(service, lock);
    PlainLine line;
    line.Connect(gateway.Port());
    const auto login = New<LoginRequest>();
    login->SerializationVersionMap = SerializationContext().SerializationVersionMap();
    // The client claims to know every class but this one.
    login->SerializationVersionMap.Remove(UniversalDebugAnswer::Record.FullName);
    line.Ask<LoginAnswer>(login);
    {
        const std::lock_guard guard(lock);
        service.Sessions[0]->Send(New<UniversalDebugAnswer>());
        // Sent second, so that the first message would be found in its place if it were not held
        // back.
        service.Sessions[0]->Send(New<UniversalDebugRequest>());
    }
    EXPECT_EQ(line.Next()->recordType().Name, "UniversalDebugRequest");
}

TEST(Gateway, ADamagedFrameEndsItsOwnLineAtMostAndNothingBehindItIsMisread) {
    const TestLog log;
    std::mutex lock;
    OpenHouse service;
    Gateway gateway(service, lock);
    const auto enter = [&](PlainLine& line) {
        line.Connect(gateway.Port());
        line.Ask<LoginAnswer>(New<LoginRequest>());
    };
    const auto request = [](const char* command) {
        const auto made = New<UniversalDebugRequest>();
        made->Command = command;
        return made;
    };
    PlainLine other;
    enter(other);
    std::mt19937 random(5);
    // Each makes a wrong length for the header from the right one: slightly off, far too long,
    // zero, negative and the greatest possible. The first 8 attempts use these and leave the
    // payload whole; the other 52 damage the bytes instead.
    const std::function<int(int)> lengths[] = {[](int length) { return length + 1; },
                                               [](int length) { return length - 1; },
                                               [](int length) { return length - 4; },
                                               [](int length) { return length * 2; },
                                               [](int length) { return length + 1000; },
                                               [](int) { return 0; },
                                               [](int) { return -1; },
                                               [](int) { return std::numeric_limits<int>::max(); }};
    for (std::size_t attempt = 0; attempt < 60; ++attempt) {
        SCOPED_TRACE(attempt);
        PlainLine line;
        enter(line);
        net::Bytes sent = line.FrameOf(request("before")), damaged = line.FrameOf(request("damaged"));
        const bool isOnlyLength = attempt < std::size(lengths);
        if (isOnlyLength) {
            const int length = static_cast<int>(damaged.size()) - net::HEADER_LENGTH;
            std::ranges::copy(net::WriteHeader(lengths[attempt](length)), damaged.begin());
        } else {
            DamageBlock(damaged, random);
        }
        // The good frame behind shows whether reading goes on at a wrong place after the damaged
        // one.
        for (const net::Bytes& frame : {damaged, line.FrameOf(request("behind"))})
            sent.insert(sent.end(), frame.begin(), frame.end());
        line.SendRaw(sent);
        line.Cut();
        const auto hasEnded = [&] {
            const std::lock_guard guard(lock);
            // This line was the last to log in, so its session is the last. Once it is detached
            // its reader handles nothing more, and Heard can be read without the lock, as the
            // other line is silent.
            return !service.Sessions.back()->IsConnected();
        };
        while (!hasEnded()) std::this_thread::yield();
        ASSERT_FALSE(service.Heard.empty());
        EXPECT_EQ(service.Heard.front(), "before");
        // After a wrong length neither the damaged request nor the one behind it may be heard.
        // With damaged bytes the number is left open, because the line may survive them.
        if (isOnlyLength) EXPECT_EQ(service.Heard.size(), 1);
        service.Heard.clear();
    }
    // The line from before all the attempts must still get its answer.
    EXPECT_TRUE(other.Ask<TimeSyncAnswer>(New<TimeSyncRequest>()));
}

}  // namespace
}  // namespace zarn::server
