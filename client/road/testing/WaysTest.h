#pragma once
#include "client/meta/testing/TestMainScene.h"
#include "platform/values/Enum.h"

namespace zarn {

/// What the player is up to. Who resumes a battle has closed the game in the middle of it.
ENUM(Way, Duel, Mission, Logon, Resumption)

/// When something is to happen to him.
struct Moment {
    std::string Name;
    std::function<bool()> IsDue;
    Way On = Way::Duel;
};

/// At a step that the loading screen shows.
Moment At(const std::string& step, Way way);

/// A player on his way into the game, into a battle or back, who presses whatever leads on.
class WaysTest : public TestMainScene {
 protected:
    explicit WaysTest(server::Milliseconds waitForOpponent = {}) : TestMainScene(waitForOpponent) {
        ExpectedErrors = testing::_;
    }

    static bool IsInBattle();
    /// Nothing waits or covers it.
    bool IsMainScreenFree();

    /// Until then he presses on, on that way if on any. Time passes faster where nothing happens, so that the
    /// client's longest waits come to their end.
    void PressOnUntil(const std::string& what, std::optional<Way> way,
                      const std::function<bool()>& isReached);
    /// Presses what leads on, if there is anything: through dialogs, into a battle where one is wanted, and
    /// out of it.
    virtual bool PressOn(std::optional<Way> way);
    void ExpectUsableMainScreen();

    /// False where the moment has passed between two frames, each time.
    bool Meet(const Moment& moment);
    /// A moment for each step of all ways.
    std::vector<Moment> AllSteps();

 private:
    void SetOut(Way way);
    void Go(Way way, const std::string& what, const std::function<bool()>& isEnough);
    std::vector<std::string> StepsOf(Way way);
};

}  // namespace zarn
