#pragma once
#include <functional>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "client/meta/testing/TestMainScene.h"

namespace zarn {

struct Account;

/// How much a player has of each thing; what there is none of has no entry.
using Amounts = std::map<std::string, int>;

/// A player who presses whatever can be pressed, in the whole main scene and against the real servers. The
/// test says what is pressed, and this sees whether the game stays sound.
class HandsTest : public TestMainScene {
 protected:
    // What a player can do besides pressing what has a path.
    static constexpr std::string_view kBack = "(back)";
    static constexpr std::string_view kCut = "(the line is cut)";
    static constexpr std::string_view kClient = "(the game starts again)";
    static constexpr std::string_view kTwice = "twice ";  // stands before a path
    static constexpr std::string_view kWith = " with ";   // between two paths: one thumb on each

    HandsTest();
    ~HandsTest() override { Interfere(); }

    /// Of the seed that the setting gives. One player in four takes his time: he meets chests, talking heads
    /// and results, which close by themselves for the others.
    std::mt19937 PlayerOf(const char* setting, int usualSeed = 1);
    /// Sees now and then, and at the end, whether all is well. A failure tells what was done.
    void Play(int acts, int actsBetweenChecks, const std::function<void(int)>& act);

    /// What cannot be pressed is left out, and the answer is no.
    virtual bool Perform(const std::string& act);
    /// The same, and waits until the game is ready for the next act, outside of battles.
    bool Do(const std::string& act);
    void GoHome();
    /// For whoever reads of a failure.
    void Note(const std::string& act);
    /// Before each check: ends what would disturb it.
    virtual void Calm() {}

    /// The player need not wait: no window that says so covers the screen.
    static bool IsFree();
    /// Nothing covers the main screen.
    static bool IsHome() { return !PathTo("Pvp").empty(); }
    /// What a player does who wants to leave whatever is open: he tries the back key, and each time that he
    /// finds himself at the same place again, the next thing that can be pressed there.
    std::string WayOut();
    /// Until the shop has come in, its button answers with an error, as it should.
    bool IsMainSceneReady();
    /// Until the next act can come; whoever is in a battle by then leaves it.
    void ExpectMainScene();

 private:
    void FurnishPhone() override;
    bool PressBoth(const std::string& held, const std::string& pressed);
    void Compare();
    Amounts KeptAmounts();
    Amounts ShownAmounts();
    void WithAccount(const std::function<void(server::GameServer&, const Account&)>& look);
    void GiveMoney();

    std::vector<std::string> m_done;
    std::map<std::vector<std::string>, int> m_visits;  // by what can be pressed there
};

}  // namespace zarn
