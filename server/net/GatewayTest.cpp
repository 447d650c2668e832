#include "server/net/Gateway.h"

#include <gtest/gtest.h>

#include "server/testing/PlainClient.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::server {
namespace {

/// Gives a session to whoever logs in.
class OpenHouse final : public Service {
 public:
    void Open(Connection& connection, Message& request) override {
        connection.Named = Sessions.emplace_back(std::make_shared<Session>());
        LoginAnswer answer;
        connection.Named->Attach(connection, request, answer);
    }
    void Handle(Session&, Message&) override {}

    std::vector<std::shared_ptr<Session>> Sessions;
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
    for (int i = 0; i < 150; ++i) enter();
    clockIsAhead = std::chrono::seconds(10);
    guests.front().Ask<TimeSyncAnswer>(New<TimeSyncRequest>());
    for (int i = 0; i < 20; ++i) enter();
    guests.front().Ask<TimeSyncAnswer>(New<TimeSyncRequest>());
    const std::lock_guard guard(lock);
    EXPECT_FALSE(service.Sessions[1]->IsConnected());
    EXPECT_TRUE(service.Sessions.back()->IsConnected());
}

}  // namespace
}  // namespace zarn::server
