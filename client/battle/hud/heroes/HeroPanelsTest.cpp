#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/heroes/HeroSlotButtons.h"
#include "client/battle/hud/heroes/UIBattleHeroGroup.h"
#include "client/battle/hud/heroes/UIBattleHeroSlot.h"
#include "client/battle/hud/testing/HudTest.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/ui/Canvas.h"
#include "shared/battle/rules/HeroTypes.h"

namespace zarn::view {
namespace {

using namespace testing;

constexpr const char *kDryadCard = "button_unit_entity_44", *kFireRainCard = "button_scroll_entity_1",
                     *kSecondLifeCard = "button_scroll_entity_14";

class HeroPanelsTest : public HudTest {
 protected:
    void SetUp() override {
        Start("heroes");
        Client.RunUntil([] { return Slot(0).Hero() && Slot(1).Hero(); });
    }
    static UIBattleHeroSlot& Slot(int index) {
        return *Hud().Widget<UIBattleHeroGroup>().HeroSlots().at(index);
    }
};

TEST_F(HeroPanelsTest, ASlotSelectsItsHeroAndUsesItsAbility) {
    Tap("panel_heroes_1/Main");
    EXPECT_TRUE(Slot(0).Hero()->IsSelected());

    const auto& ability = *Find("button_hero_ability_1")->GetComponent<UIBattleHeroAbilityButton>();
    EXPECT_FALSE(ability.IsCooldown());
    Tap("button_hero_ability_1");
    Client.RunUntil([&] { return ability.IsCooldown(); });
    LookAt("ability");
}

TEST_F(HeroPanelsTest, AHeroIsCalledIntoTheFreeSlot) {
    Tap("panel_heroes_3/Add");
    Tap(kDryadCard);
    EXPECT_FALSE(Dispatcher().IsActive(BattleLayout::HeroBuilder));
    Client.RunUntil([] { return Slot(2).Hero(); });
    EXPECT_EQ(Slot(2).Hero()->Prototype().ModelName, "Dryad");
}

TEST_F(HeroPanelsTest, AScrollIsAimedAndUsedUp) {
    Tap("button_scrolls");
    EXPECT_THAT(TextsOf("button_scroll_entity_1/Stock"), ElementsAre("3"));
    Tap(kFireRainCard);
    ASSERT_TRUE(Dispatcher().IsActive(BattleLayout::ScrollTargeting));
    Tap(Canvas::LocalToScreen(RectOf(Hud().Object()), RectOf(Hud().Object()).LocalRect().Center()));
    Client.RunUntil([] { return Find("button_scrolls"); });
    Tap("button_scrolls");
    Client.RunUntil([] { return TextsOf("button_scroll_entity_1/Stock") == std::vector<std::string>{"2"}; });
    LookAt("scrolls");
}

TEST_F(HeroPanelsTest, TheDeadAreOfferedForAsLongAsTheyCanBeRaised) {
    Tap("button_scrolls");
    Tap(kSecondLifeCard);
    EXPECT_TRUE(Dispatcher().IsActive(BattleLayout::ScrollBuilder));

    const int until = ClientBattleContext::CurrentTick() + 300;
    Slot(0).UpdateSlot(Slot(0).Prototype(), HeroSlotStateEnum::DEAD, until);
    Client.RunFrame();
    Tap(kSecondLifeCard);
    EXPECT_THAT(TextsOf("ItemSelector"), ElementsAre("Paladin"));
    LookAt("raise");

    Client.RunToTick(until);
    Client.RunUntil([] { return !Dispatcher().IsActive(BattleLayout::ItemSelector); });
}

}  // namespace
}  // namespace zarn::view
