#pragma once
#include "client/net/logon/testing/TestLogon.h"

namespace zarn {

/// The whole client with its main scene, led by pointer events. Its battles run five times as fast, and a
/// test fails where an error is logged.
class TestMainScene : public net::TestLogon {
 protected:
    explicit TestMainScene(server::Milliseconds waitForOpponent = {});
    ~TestMainScene() override;

    /// As a player who has the terms and the first mission behind them.
    void StartAtMainScreen();

    // These run until it is there, and throw TimeoutException where it does not come.
    void Expect(const char* what, const std::function<bool()>& condition, Seconds patience = Seconds(90));
    void ExpectMainScreen();
    void ExpectBattle();

    /// Leaves a battle or a replay for the main screen.
    void Surrender();
    void FightAndGiveUp();

    /// For all errors of the test, a line for each.
    testing::Matcher<std::string> ExpectedErrors = std::string();
};

}  // namespace zarn
