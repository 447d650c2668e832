/*
 * Checks that Session::Accept throws when too many messages wait, but only after it has counted
 * what the same request confirms.
 */
#include "server/net/Session.h"

#include <gtest/gtest.h>

#include "server/net/Gateway.h"
#include "shared/protocol/session/DebugMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::server {
namespace {

TEST(SessionTest, WhoHearsMuchHasToConfirmIt) {
    constexpr int kCount = 11'000;
    UniversalDebugAnswer news;
    Session session;
    for (int i = 0; i < kCount; ++i) session.Send(news);
    TimeSyncRequest request;
    request.ServerSequenceNumber = kCount;
    EXPECT_NO_THROW(session.Accept(request));
    for (int i = 0; i < kCount; ++i) session.Send(news);
    // The request still confirms 11,000 of now 22,000, so 11,000 wait, above the limit of 10,000.
    EXPECT_THROW(session.Accept(request), ProtocolException);
}

}  // namespace
}  // namespace zarn::server
