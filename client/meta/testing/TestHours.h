#pragma once
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"

namespace zarn {

/// A whole client, for what happens only at certain hours.
class TestHours : public TestMainScene {
 protected:
    explicit TestHours(bool hasTesters = false) : TestMainScene({}, hasTesters) {
        // The battle server does not know that the time has moved on.
        ExpectedErrors =
            testing::AnyOf(ExpectedErrors, testing::HasSubstr("Detected a discrepancy of system time"));
    }

    /// The time of day goes on until it is so, for the client and its servers.
    void MoveOnUntil(const char* what, const std::function<bool()>& condition) {
        constexpr std::chrono::seconds kStep{15};
        Expect(what, [&] {
            if (condition()) return true;
            MoveOn(kStep);
            Client->Loop.RunFrame(Seconds(0.1));
            return false;
        });
    }

    /// Until it has just become so. What lasts only for minutes may be nearly over when a test begins.
    void MoveOnUntilJust(const char* what, const std::function<bool()>& condition) {
        MoveOnUntil("time before it", [&] { return !condition(); });
        MoveOnUntil(what, condition);
    }
};

}  // namespace zarn
