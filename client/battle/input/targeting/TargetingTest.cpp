#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/input/targeting/Submitters.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/objects/ClientFlag.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/testing/PlayerTest.h"
#include "client/battle/units/ClientUnit.h"
#include "shared/battle/commands/PurchaseCommands.h"
#include "shared/battle/commands/SpecialCommands.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/rules/HeroTypes.h"

namespace zarn::view {
namespace {

using TargetingTest = PlayerTest;

TEST_F(TargetingTest, AConeIsAimedAtHalfItsRange) {
    Play(R"([{"Do": "TroopDrop", "At": "Guard", "Units": [["StagRider", 1]]}])");
    ClientUnit& hero = *OwnUnits("StagRider").at(0);
    const AbilityType& ability = **std::ranges::find_if(
        hero.Prototype().Ability,
        [](const Ref<AbilityType>& one) { return one->Type == AbilityTypeEnum::ACTIVE; });
    const Point2I cell = hero.Cell();
    Watch(cell);
    Dispatcher().ActivateLayout(BattleLayout::HeroAbilityTargeting,
                                HeroAbilityTargetingArgs{&hero, &ability});
    Drag(ScreenPointOf(cell + Point2I{0, 2}), ScreenPointOf(cell + Point2I{7, 0}));
    LookAt("cone");
    Release(ScreenPointOf(cell + Point2I{7, 0}));
    const auto order = TakeOrder<AICommHeroAbilityActive>();
    ASSERT_TRUE(order);
    EXPECT_NEAR(order->X, 100 * (cell.X + RangeOf(ability) / 2), 5);
    EXPECT_NEAR(order->Y, 100 * cell.Y, 5);

    // The battle may end in the middle of aiming.
    Dispatcher().ActivateLayout(BattleLayout::HeroAbilityTargeting,
                                HeroAbilityTargetingArgs{&hero, &ability});
    Drag(ScreenPointOf(cell + Point2I{0, 2}), ScreenPointOf(cell + Point2I{7, 0}));
    AICommandHelper::SendSideSurrender();
    Client.RunUntil([this] { return Client.ReachedScene != ZarnScene::None; });
}

TEST_F(TargetingTest, OnlyThoseThatCanBombardAreOrderedAndTheModeStays) {
    Play(R"([{"Do": "TroopDrop", "At": "Guard", "Units": [["Ballista", 1], ["Melee", 1]]}])");
    Watch({16, 15});
    PlayerSelection().SetSelection(Entities().OwnSide().Units());
    Dispatcher().ActivateLayout(BattleLayout::UnitBombardTargeting);
    Click(ScreenPointOf(Point2I{20, 14}));
    const auto order = TakeOrder<AICommUnitsBombard>();
    ASSERT_TRUE(order);
    ASSERT_EQ(order->Units.Length(), 1);
    EXPECT_EQ(order->Units[0], OwnUnits("Ballista").at(0)->Id());
    EXPECT_NEAR(order->X, 2000, 5);
    EXPECT_TRUE(Dispatcher().IsActive(BattleLayout::UnitBombardTargeting));
    PlayerSelection().SetSelection(OwnUnits("Footman"));
    WaitFor(BattleLayout::FilterUnitSelection);
}

TEST_F(TargetingTest, AFlagIsAPlaceAndAMineIsATarget) {
    Play(R"([{"Do": "TroopDrop", "At": "Guard", "Units": [["Melee", 1]]},
             {"Do": "Flag", "TypeId": "Banner", "X": 18, "Y": 10, "Sight": 8}])");
    Watch({14, 7});
    const Vector2 flag = ScreenPointOf(**Entities().Flags.begin());
    Click(flag);
    EXPECT_TRUE(Orders.empty());
    const ClientGoldMine& mine = **Entities().GoldMines.begin();
    PlayerSelection().SetSelection(OwnUnits("Footman"));
    Click(flag);
    const auto walk = TakeOrder<AICommUnitsMove>();
    ASSERT_TRUE(walk);
    EXPECT_LT(walk->ObjId, 1);
    Click(ScreenPointOf(mine));
    const auto work = TakeOrder<AICommUnitsMove>();
    ASSERT_TRUE(work);
    EXPECT_EQ(work->ObjId, mine.Id());
}

TEST_F(TargetingTest, TheArenasAssemblyPointLeadsBackToTheLayoutBefore) {
    Start("arena");
    Dispatcher().ActivateLayout(BattleLayout::ArenaCardsBuilder);
    Dispatcher().ActivateLayout(BattleLayout::AssemblyPointSet);
    int orders = 0;
    const Subscription sent = AICommandHelper::OnAICommandSended.Subscribe([&](const AIComm& order) {
        orders += dynamic_cast<const AICommArenaAssemblyPointSet*>(&order) != nullptr;
    });
    Click(Client.Platform.Screen.Size() / 2.0f);
    WaitFor(BattleLayout::ArenaCardsBuilder);
    EXPECT_EQ(orders, 1);
}

}  // namespace
}  // namespace zarn::view
