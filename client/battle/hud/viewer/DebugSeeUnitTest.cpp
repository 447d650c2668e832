#include "client/app/config/FeatureToggles.h"
#include "client/battle/hud/testing/HudTest.h"
#include "client/battle/hud/viewer/DebugSeeUnitController.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/stage/BattleStage.h"
#include "platform/render/Camera.h"

namespace zarn::view {
namespace {

using namespace testing;
using Context = ClientBattleContext;

using DebugSeeUnitTest = HudTest;

TEST_F(DebugSeeUnitTest, ATesterOfTheEditorLooksAtAUnitUntilItIsDeselected) {
    StartSlowly("siege");
    Client.Services().Resolve<FeatureToggleDataSource>()->SetCommonFeatures({CommonFeature::CHEATS});
    Tap("button_select_army");
    EXPECT_FALSE(Find("SeeUnit"));
    Tap("button_deselect");

    Context::LogicExecutor->LookAtBattle(
        [](Battle&) { Context::Session.StartMode = BattleStartMode::MapEditor; });
    Tap("button_select_army");
    Tap("SeeUnit");
    EXPECT_FALSE(Stage().Camera.CachedCamera().IsActiveAndEnabled());
    for (const char* fold : {"Information/Fold", "Speed/Fold", "Animations/Fold"}) Tap(fold);
    EXPECT_THAT(TextsOf("States"), ElementsAre(HasSubstr("Selected")));
    Tap("Speeds/Button");
    EXPECT_EQ(LogicExecutor::ProcessLogicTimeout, 1000);
    LookAt("viewer");

    Tap("button_deselect");
    EXPECT_TRUE(Stage().Camera.CachedCamera().IsActiveAndEnabled());
    EXPECT_EQ(LogicExecutor::ProcessLogicTimeout, LogicExecutor::StartingProcessLogicTimeout);
}

TEST(AnimationBlocksTest, GivesEachClipItsText) {
    EXPECT_THAT(AnimationBlocks("Idle, Attack", false), ElementsAre("Idle", "Attack"));
    EXPECT_THAT(
        AnimationBlocks("Idle{time=1, layer=0}, Attack{time=2}", true),
        ElementsAre("Idle\n\n   • <b>time</b>: 1\n   • <b>layer</b>: 0", "Attack\n\n   • <b>time</b>: 2"));
}

}  // namespace
}  // namespace zarn::view
