/*
 * Plays the tutorial in a test client joined to test servers and checks which task is open, what
 * the hand and the hint show, and where a tap leads. The base fixture reads the active task, hands
 * results in on the server's side and skips tasks without playing them. The obedient player adds a
 * loop that presses whatever advice is on the screen and records the task names it meets. Client
 * and servers need frames to answer each other, so the tests wait with Expect for a condition
 * before they compare values.
 */
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/meta/tutorial/PointerViews.h"
#include "client/meta/tutorial/TutorialProgress.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn::tutorial {
namespace {

using testing::ElementsAre;

class TutorialTest : public TestMainScene {
 protected:
    using TestMainScene::TestMainScene;

    // The local pointer holds the task while its name is copied, and it can be null when no task
    // is open.
    std::string Task() {
        const TutorialTaskPtr task = Get<TutorialProgressRepository>().ActiveTask().Value();
        return task ? task->Name : "";
    }
    // The lambda keeps the bare pointer and reads the task afresh on each check, so the name must
    // outlive the wait, as a literal does.
    void ExpectTask(const char* name) {
        Expect(name, [=, this] { return Task() == name; });
    }
    // No battle is fought. The outcome is made and handed in on the server's side, so a test must
    // still wait for the client to follow, as the first one does with ExpectTask.
    void WinMission(const char* name) {
        Servers->Within([&](server::GameServer& server) {
            server.TakeOutcome(
                server::MakeOutcomeOfMission(*server.PlayerOf(ClientContext::AccountId()), name, 3));
        });
    }
    bool IsPointing() { return Get<TutorialArrowView>().IsActive(); }
    /// On whatever lies over it.
    void TapOnceAt(std::string_view name) {
        // The centre is turned into a screen point, and the press goes to that point instead of to
        // the object. That is what lets a cover catch it.
        const RectTransform& place = RectOf(*Find(name));
        const Vector2 point = Canvas::LocalToScreen(place, place.LocalRect().Center());
        Client->Input.PointerDown(0, point);
        // A frame between press and release lets the client see them as two events; the five
        // frames afterwards give the reaction half a second to play out.
        Client->Loop.RunFrame();
        Client->Input.PointerUp(0, point);
        Client->Loop.RunFrames(5, Seconds(0.1));
    }
    LocationType Place() { return Get<ScreenDispatcher>().ActiveLocation().Value().first; }
    /// Without doing what the tasks ask for.
    void CompleteTasksBefore(std::string_view name) {
        // The named task must lie ahead. From the start, "task_1_open_talents" takes eight
        // completions, one for each name listed before it in the test of the order.
        while (Task() != name) {
            Forget(Get<TutorialProgressRepository>().CompleteCurrentTaskAsync());
            // The name is kept when the wait begins, and the loop goes on only when a different
            // task is open. Otherwise the next round could ask to complete the same task twice.
            Expect("next task", [this, done = Task()] { return !Task().empty() && Task() != done; });
        }
    }
};

/// A player who presses what is pointed at, hears everybody out, closes whatever has opened, and goes back
/// where nothing is left to do.
class ObedientPlayerTest : public TutorialTest {
 protected:
    // The condition is tested only while there is advice and before that advice is pressed. So the
    // press that would follow is never made, and the task open at that moment is not recorded by
    // this round.
    void FollowUntil(const std::function<bool()>& isThere) {
        // Bounds a player who is led in circles. Rounds that leave a battle or lose their advice
        // count as well, so this is more than the number of taps.
        constexpr int kMostActs = 80;
        for (int act = 0; act < kMostActs; ++act) {
            Expect("advice", [this] { return IsFighting() || FindAdvice(); });
            if (IsFighting()) {
                LeaveBattle();
                continue;
            }
            // One second in steps of 0.1 lets movement finish, and that can take the advice away,
            // so it is looked up again.
            Client->Loop.RunFrames(10, Seconds(0.1));
            if (!FindAdvice()) continue;  // it has gone meanwhile
            if (isThere()) return;
            const std::string task = Task();
            // Only a change of task is recorded: three taps for one task leave one entry, while a
            // task that returns after another is entered again.
            if (!task.empty() && task != m_tasks.back()) m_tasks.push_back(task);
            // The act comes first with two digits, so pictures sort in the order of play: act 3 of
            // the siege becomes "03-task_1_siege".
            LookAt(fmt::format("{:02}-{}", act, task));
            if (IsPointing()) ExpectWholeHand();
            // The picture and the check of the hand may let time pass, so the advice is sought
            // once more. If it has gone, the tap is left out and the next round waits for new
            // advice.
            if (SceneObject* const advice = FindAdvice()) Tap(advice);
        }
        FAIL() << "The player goes in circles at " << Task();
    }

    /// While it taps, on screens of all shapes. Its picture has a narrow margin.
    void ExpectWholeHand() {
        const auto& hand = *PartsNamed<RectTransform>(Get<TutorialArrowView>(), "Hand").at(0);
        // Measures 0.4 of the size from the hand's origin to each side. A hand 100 wide is tested
        // 40 to the left and 40 to the right, which leaves its outer edge free to cross the
        // border.
        const Vector2 reach = hand.Size() * 0.4f, before = Client->Screen.Size();
        // The size found at the start comes last, so the screen is back in its own shape before
        // the player taps.
        for (const Vector2 size : {Vector2(1024, 768), Vector2(2560, 1080), before}) {
            Client->Screen.Resize(static_cast<int>(size.x), static_cast<int>(size.y));
            // Four frames of 0.2 seconds catch the hand at several points of its movement, not
            // just at rest.
            for (int i = 0; i < 4; ++i) {
                Client->Loop.RunFrame(Seconds(0.2));
                if (!IsPointing()) continue;  // the lesson has ended meanwhile
                for (const Vector2 side : {Vector2(0, 1), Vector2(0, -1), Vector2(1, 0), Vector2(-1, 0)})
                    EXPECT_TRUE(
                        Rect(0, 0, size.x, size.y).Contains(Canvas::LocalToScreen(hand, side * reach)))
                        << Task() << " at " << size.x << " x " << size.y;
            }
        }
    }

    bool IsHintAtHand() {
        const auto& hint = Get<TutorialHintView>();
        // Only the horizontal distance counts, and it must be below one unit. The hint may stand
        // above or below the hand.
        const float hand = Get<TutorialArrowView>().GetTransform().Position().x,
                    tip = PartsNamed<RectTransform>(hint, "Arrow").at(0)->Position().x;
        return hint.IsActive() && std::abs(hand - tip) < 1;
    }

    // Starts with one entry so that back() is valid before a task has been recorded. The expected
    // lists begin with the same entry.
    std::vector<std::string> m_tasks{""};

 private:
    static bool IsFighting() {
        using Context = view::ClientBattleContext;
        // The scene is asked first, so the battle's state is not read on the main scene. A battle
        // counts only once its tick has passed zero, and not while it is still being set up.
        return !IsInMain() && Context::BattleState() == view::BattleState::Run && Context::CurrentTick() > 0;
    }
    /// None while the client waits for an answer: the hand may come with that.
    SceneObject* FindAdvice() {
        if (!IsInMain() || BlockUIService::Blocked()) return nullptr;
        // The order is the player's order of attention: the hand wins over a hint's cover, that
        // over a speaker, and only then come the buttons that close things.
        if (IsPointing()) return &Get<TutorialArrowView>().Object();
        if (Get<TutorialHintView>().CloseButton->Object().IsActive())
            return &Get<TutorialHintView>().CloseButton->Object();
        if (Find("Portrait")) return Find("Next");
        for (const char* button : {"Continue", "Later", "Close"}) {
            if (SceneObject* const found = Find(button)) return found;
        }
        // On the main screen there is nowhere to go back to, so null makes FollowUntil wait there
        // for the next advice.
        return Place() == LocationType::MainScreen ? nullptr : Find("Back");
    }
};

TEST_F(ObedientPlayerTest, TheHandLeadsANewPlayerFromTheFirstMissionToTheArmyOfTheDark) {
    LooksAtResults = true;
    StartAtMainScreen();
    // Whoever has left the first mission is shown the way back.
    Expect("hand", [this] { return IsPointing(); });
    // Won before the player starts to follow, so the first mission does not appear among the
    // recorded tasks.
    WinMission("tutorial");
    ExpectTask("task_2_welcome");
    // Stops when the siege was the last task recorded and is no longer open. Whatever comes next
    // is not recorded, so the list ends with the siege.
    FollowUntil([this] { return m_tasks.back() == "task_1_siege" && Task() != "task_1_siege"; });
    EXPECT_THAT(m_tasks,
                ElementsAre("", "task_2_welcome", "task_3_first_duel", "task_4_battle_pass",
                            "task_1_open_army", "task_2_upgrade", "task_1_heroes_and_gold", "task_1_siege"));
}

TEST_F(ObedientPlayerTest, TheHandLeadsThroughTheLessonsThatFollow) {
    StartAtMainScreen();
    CompleteTasksBefore("task_1_open_talents");
    // FollowUntil looks at this only when there is something to press, so the last lesson has to
    // leave the player where advice such as Back can still be found.
    FollowUntil([this] { return Task().empty(); });
    EXPECT_THAT(m_tasks, ElementsAre("", "task_1_open_talents", "task_1_put_on_a_set", "task_1_open_arena"));
}

TEST_F(TutorialTest, ALessonThatIsAboutToBeginComesBeforeTheLessImportant) {
    StartAtMainScreen();
    auto& progress = Get<TutorialProgressRepository>();
    // Without a second active chain there would be no rival lesson, and the order below would
    // prove nothing.
    Expect("lesson about talents", [&] { return progress.ActiveChains().size() > 1; });
    std::vector<std::string> tasks;
    // Listening catches a task that comes and goes between two checks. The subscription is
    // declared after the list it fills, so it is destroyed first.
    const Subscription following = progress.ActiveTask().Subscribe([&](const TutorialTaskPtr& task) {
        if (task) tasks.push_back(task->Name);
    });
    CompleteTasksBefore("task_1_open_talents");
    EXPECT_THAT(tasks, ElementsAre("task_1_first_mission", "task_2_welcome", "task_3_first_duel",
                                   "task_4_battle_pass", "task_1_open_army", "task_2_upgrade",
                                   "task_1_heroes_and_gold", "task_1_siege", "task_1_open_talents"));
}

TEST_F(TutorialTest, AHintGoesAtAnyTapAndOneOnWhatItIsAboutIsAPressOfThat) {
    StartAtMainScreen();
    CompleteTasksBefore("task_1_open_talents");
    // An active close button means that the hint lies over the screen and takes the tap.
    const auto isCovered = [this] { return Get<TutorialHintView>().CloseButton->Object().IsActive(); };
    Expect("hint", isCovered);
    LookAt("hint-talents");
    Expect("hint after the picture", isCovered);
    // The raw tap lands on the cover above the shop button. The task moves on, but the shop must
    // stay shut.
    TapOnceAt("Shop");
    ExpectTask("task_1_put_on_a_set");
    EXPECT_EQ(Place(), LocationType::MainScreen);

    CompleteTasksBefore("task_1_open_arena");
    Expect("hint", isCovered);
    LookAt("hint-arena");
    Expect("hint after the picture", isCovered);
    // This time the tap is on what the hint is about, so it must open the arena as well as end the
    // task.
    Tap("Arena");
    Expect("arena", [this] { return Place() == LocationType::Arena; });
    ExpectTask("");
}

TEST_F(TutorialTest, AHintThatWasPutAwayStaysAwayForItsTask) {
    StartAtMainScreen();
    const auto isShown = [this] { return Get<TutorialHintView>().IsActive(); };
    const auto expectHandAlone = [&] {
        Expect("hand", [this] { return IsPointing(); });
        // Waits before looking, so that a hint which comes back late would still be noticed.
        Settle();
        EXPECT_FALSE(isShown());
    };
    Expect("hint", isShown);
    Settle();
    Tap("Bubble");
    expectHandAlone();
    // Leaving the screen and coming back, and then a whole battle, may make the views start
    // afresh; the hint must not return with them.
    for (const LocationType place : {LocationType::Shop, LocationType::MainScreen}) {
        Get<ScreenDispatcher>().GoTo({place});
        Expect("place", [&] { return Place() == place; });
    }
    expectHandAlone();
    FightAndGiveUp();
    expectHandAlone();

    CompleteTasksBefore("task_1_siege");
    // The words are those already put away, so this shows that putting a hint away is remembered
    // for the task and not for its text.
    Expect("the same words for another task", isShown);
}

TEST_F(TutorialTest, OnlyTheTaskInHandCanBeDone) {
    StartAtMainScreen();
    auto& progress = Get<TutorialProgressRepository>();
    // Asks for the current task of each active chain, whereas Task() tells only the one in hand.
    const auto isWaiting = [&](std::string_view name) {
        return std::ranges::any_of(progress.ActiveChains(),
                                   [=](const auto& chain) { return chain->CurrentTask()->Name == name; });
    };
    // Adds a second waiting hint. The chain must be among those offered, because the result of the
    // search is dereferenced directly.
    Forget(progress.TryActivateChainAsync([](const auto& chains) {
        return *std::ranges::find(chains, std::string_view("chain_id_10_milestone_1"),
                                  [](const auto& chain) { return chain->TutorialChainData->Name; });
    }));
    for (const char* hint : {"task_1_open_talents", "task_1_see_the_milestone"})
        Expect("hint that waits for its turn", [&] { return isWaiting(hint); });
    // Goes to the screen of one waiting hint while the first mission is still in hand. Both hints
    // must still be waiting afterwards.
    Get<ScreenDispatcher>().GoTo({LocationType::Talents});
    Settle();
    for (const char* hint : {"task_1_open_talents", "task_1_see_the_milestone"})
        EXPECT_TRUE(isWaiting(hint)) << hint;
    EXPECT_EQ(Task(), "task_1_first_mission");
}

TEST_F(ObedientPlayerTest, WhereATaskSaysSoOnlyWhatIsPointedAtCanBePressedWhileThatIsInReach) {
    LooksAtResults = true;
    StartAtMainScreen();
    WinMission("tutorial");
    FollowUntil([this] { return Task() == "task_3_first_duel" && IsPointing(); });
    EXPECT_FALSE(Get<TutorialHardLockPanel>().IsActive()) << "friends may call before the first duel";
    // Changes the live task in place, so the lock has to follow the flag while the task is already
    // open. The task needs at least one state for this.
    Get<TutorialProgressRepository>().ActiveTask().Value()->TutorialStates[0]->IsBlocksUI = true;
    Expect("lock", [this] { return Get<TutorialHardLockPanel>().IsActive(); });
    Tap("Shop");
    EXPECT_EQ(Place(), LocationType::MainScreen);

    // As a button does in a list that is still scrolling.
    RectTransform& button = RectOf(*Find("Pvp"));
    // Moves the button 200 units to the left after the hand has found it, so hand and hint must
    // follow it and still meet.
    button.SetAnchoredPosition(button.AnchoredPosition() - Vector2(200, 0));
    Expect("hint beside what the hand points at", [this] { return IsHintAtHand(); });

    // Goes there by code, since a tap would meet the lock. With the pointed button out of reach,
    // the lock must let go, or the player would be stuck.
    Get<ScreenDispatcher>().GoTo({LocationType::MainSettings});
    Expect("settings", [this] { return Place() == LocationType::MainSettings; });
    Expect("end of the lock", [this] { return !Get<TutorialHardLockPanel>().IsActive() && !IsPointing(); });
    Get<ScreenDispatcher>().CloseWindow(LocationType::MainSettings);
    Expect("hand", [this] { return IsPointing(); });

    // The servers know where the player is.
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    ExpectTask("task_3_first_duel");
}

class TestersTutorialTest : public TutorialTest {
 protected:
    TestersTutorialTest() : TutorialTest({}, /*hasTesters=*/true) {}
};

TEST_F(TestersTutorialTest, ATesterSkipsATaskOrTheWholeTutorialAndTheServersCanAskForIt) {
    StartAtMainScreen();
    ExpectTask("task_1_first_mission");
    Tap("Skip task");
    ExpectTask("task_3_first_duel");  // nobody speaks to a tester
    // Sends from inside the server to this one account, the way a real notification reaches the
    // client.
    const auto tell = [this](const Ref<Message>& notification) {
        Servers->Within(
            [&](server::GameServer& server) { server.Tell(ClientContext::AccountId(), notification); });
    };
    tell(New<SkipCurrentTutorialTaskNotification>(ClientContext::AccountId()));
    ExpectTask("task_4_battle_pass");

    Expect("end of the tutorial", [this] {  // the first tap may only close the hint
        // The comma makes this check tap and then answer "not yet", so the button is pressed again
        // at the next check until it is gone. Only then is the task looked at.
        if (Find("Skip tutorial")) return Tap("Skip tutorial"), false;
        return Task().empty();
    });
    Servers->Within([](server::GameServer& server) {
        const Account& account = server.Accounts.Get(ClientContext::AccountId());
        EXPECT_EQ(account.AccountTutorial->Chains.Count(), 10);
    });
    tell(New<CompleteMetaTutorialNotification>(ClientContext::AccountId()));
}

}  // namespace
}  // namespace zarn::tutorial
