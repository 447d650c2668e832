#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/arena/SideProgressBars.h"
#include "client/battle/hud/testing/HudTest.h"

namespace zarn::view {
namespace {

using namespace testing;

class ArenaPanelsTest : public HudTest {};

TEST_F(ArenaPanelsTest, ACardBringsItsUnit) {
    Start("arena");
    Client.RunUntil([] { return Find("button_cards"); });
    Tap("button_cards");
    Client.RunUntil([] { return Find("arena_unit_slot_0/Face"); });
    LookAt("deck");

    const int food = Entities().OwnSide().Food.Value();
    Tap("arena_unit_slot_0");
    Client.RunUntil([&] { return Entities().OwnSide().Food.Value() > food; });
}

TEST_F(ArenaPanelsTest, TheDeckLeadsToTheAssemblyPointAndBack) {
    Start("arena");
    Client.RunUntil([] { return Find("button_cards"); });
    Tap("button_cards");
    Tap("button_assembly_point");
    EXPECT_FALSE(Find("CardBuilder"));
    EXPECT_EQ(Hud().Statistics.Get(UIBattleStatisticsEnum::UIArenaAssemblyPointButton), 1);

    Tap("CancelButton");
    EXPECT_TRUE(Find("CardBuilder"));
}

TEST_F(ArenaPanelsTest, ASideHasItsBarWhileTheMissionWantsIt) {
    Start("duel");
    auto& bars = Hud().Widget<UIBattleProgressBarSideReconstructor>();
    const ClientBattleSide& side = Entities().OwnSide();
    bars.Show(side, {.Amount = 20,
                     .Header = 0,
                     .Hint = 0,
                     .ShowValue = true,
                     .ValueHint = false,
                     .ObjectiveId = 0,
                     .ShowHeader = false,
                     .Flags = 0});
    bars.UpdateBar(side, 7);
    Client.RunFrame();
    EXPECT_THAT(TextsOf("progressbar_player_self"), ElementsAre("7/20"));
    LookAt("side-bar");

    bars.HideOrBlink(side);
    EXPECT_FALSE(Find("progressbar_player_self"));
}

}  // namespace
}  // namespace zarn::view
