#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/hud/testing/HudTest.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/stage/BattleStage.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "platform/ui/Slider.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/tick/Battle.h"

namespace zarn::view {
namespace {

using namespace testing;
using Context = ClientBattleContext;

class WatchingTest : public HudTest {
 protected:
    static int LogicTick() {
        int tick = 0;
        Context::LogicExecutor->LookAtBattle([&](const Battle& battle) { tick = battle.GlobalTick; });
        return tick;
    }
    void RunFrames(int count) {
        Client.RunUntil([&] { return count-- == 0; });
    }
};

TEST_F(WatchingTest, ASpectatorSeesAllSidesAndTheirLossesAndCanPauseAndRewind) {
    Client.StartRecording("clash");
    Client.RunToTick(400);
    Client.WatchRecording(0);
    Client.RunUntil([] { return !UILoadingWindow::Instance() && Find("Eightfold"); });

    Client.RunUntil([] { return Find("LeftAlliances/Gold"); });
    EXPECT_TRUE(Find("LeftAlliances/Slot3/Main")) << "the heroes of the first tick";

    Tap("Eightfold");
    EXPECT_EQ(LogicExecutor::ProcessLogicTimeout, 12);
    Client.RunUntil([] { return Find("ShowCombatResult"); });
    Tap("Pause");
    RunFrames(5);
    const int pausedAt = LogicTick();
    const auto scroll = New<ScrollType>();
    scroll->Icon = "Meteor";
    Buses::Scroll.ScrollActivated.Raise(Entities().Alliances.front().Sides.front()->Id, *scroll);
    Tap("ShowCombatResult");
    EXPECT_TRUE(Find("CombatResult/Icons/Portrait"));
    EXPECT_TRUE(Find("LeftAlliances/Gold") && Find("RightAlliances/Gold"));
    EXPECT_GT(Find("Controls/Progress")->GetComponent<Slider>()->Value(), 0);
    LookAt("spectator");
    RunFrames(20);
    EXPECT_EQ(LogicTick(), pausedAt);

    Tap("Rewind");
    Client.RunUntil([] {
        return Context::ReplayIndex == 1 && Context::BattleState() == BattleState::Run &&
               Find("LeftAlliances/Gold");
    });
    EXPECT_LT(Context::CurrentTick(), pausedAt);
    EXPECT_FALSE(Find("ShowCombatResult"));
    EXPECT_TRUE(
        Entities().Map.IsCameraVisibleCell(BattleMap3DUtils::CellUnderPoint(Stage().Camera.Position())));
    Client.RunToTick(50);
}

}  // namespace
}  // namespace zarn::view
