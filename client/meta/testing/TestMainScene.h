#pragma once
#include "client/logon/testing/TestLogon.h"
#include "platform/scene/SceneServices.h"

namespace zarn {

/// The whole client with its main scene, led by pointer events. Its battles run four times as fast, and a
/// test fails where an error is logged.
class TestMainScene : public net::TestLogon {
 protected:
    explicit TestMainScene(server::Milliseconds waitForOpponent = {}, bool hasTesters = false);
    ~TestMainScene() override;

    /// The results of battles close by themselves, unless the test wants to look at them.
    bool LooksAtResults = false;
    /// Takes the place of TestLogon's.
    void StartClient(const std::function<void()>& prepare = nullptr);
    /// As a player who has the terms and the first mission behind them. `prepare` is as for StartClient.
    void StartAtMainScreen(const std::function<void()>& prepare = nullptr);
    /// Of a player who comes for the first time.
    void AcceptTerms();
    /// At the main screen, as if the player had won it.
    void OpenDarkArmy();
    void GiveDarkArmy(int accountId);
    /// A service of the scene that is shown.
    template <class T>
    T& Get() {
        return *Client->Containers.Of(Client->Scenes.Active())->Resolve<T>();
    }

    /// What stands on the screen.
    static std::vector<std::string> ShownTexts();
    /// Slides have a canvas of their own.
    SceneObject* FindOnSlides(std::string_view name) const;

    // These run until it is there, and throw TimeoutException where it does not come.
    void Expect(const char* what, const std::function<bool()>& condition, Seconds patience = kTestPatience);
    void ExpectMainScreen();
    /// Skips the slides that come before it.
    void ExpectBattle();
    /// Up to where it can be cancelled.
    void ExpectMatching();
    /// Until what was pressed has moved in or out.
    void Settle();
    /// From OnMessage of an interference: whoever waits for an opponent need not wait any longer.
    static void BringOpponent(const server::Connection& connection);

    /// The date goes on, for the client and its servers.
    void MoveOn(TimeSpan time);

    /// As servers do where the player may not begin one.
    void RefuseMissions();

    /// Up to the main scene, whatever waits there.
    void LeaveBattle();
    /// Leaves a battle for the main screen, where its result comes first.
    void Surrender();
    /// By the list of battles, where players choose replays.
    void LeaveReplay();
    void FightAndGiveUp();

    /// For all errors of the test, a line for each. Who has left the scene hears no answer any more.
    testing::Matcher<std::string> ExpectedErrors =
        testing::MatchesRegex("(Message was not handled \\(class=\\w+Answer,[^\n]*\n)*");
};

}  // namespace zarn
