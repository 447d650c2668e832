/*
 * Drives the army list as a player would, by tapping cards and tabs, then reads the scene, the
 * shown texts and the active location to check the result. The tests share an order: changes to
 * the server's account come before Start, GoTo opens the section, and Wait gives the scene time to
 * catch up before something is looked up.
 */
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUpgradeRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/army/ArmyListView.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/FindNearest.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::army {
namespace {

using enum FactionEnum;

class ArmyTest : public ArmySceneTest {
 protected:
    static std::string CardOf(const Entity& prototype) {
        return fmt::format("item_{}_{}", prototype.EntityType(), prototype.Id);
    }
    /// Whether the card shows that part.
    static bool Shows(const Entity& prototype, std::string_view part) {
        // A missing card and a hidden part both give false, so a negative check says something
        // only beside a positive one for the same card.
        const SceneObject* const card = Find(CardOf(prototype));
        return card && FindNearest(card->GetTransform(), [part](SceneObject& object) {
                   return object.Name == part && object.IsActive();
               });
    }
    void SelectFaction(FactionEnum faction) {
        Get<PersistentSelectedFactionRepository>().ForceSetFactionWithoutNotify(faction);
        // Gives the list time to show the other army before a test looks for its cards.
        Wait(5);
    }
};

TEST_F(ArmyTest, BothArmiesAreShownWithWhatThePlayerHas) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman"), champion = Rule<UnitType>("Champion");
    AtServer([&] { Player.Account().Units->NewUnits.Add(footman); });
    Start();
    GoTo(LocationType::Army);
    Wait(3);
    LookAt("army-light");
    const Image& booksPanel = *FindNamed(Find("Books")->GetTransform(), "Back")->GetComponent<Image>();
    // The image is held by reference and its alpha is copied here, before the scrolls tab opens,
    // so the later check compares the live value with this one.
    const float dimmed = booksPanel.Color.A;
    EXPECT_TRUE(Shows(*footman, "Band") && !Shows(*footman, "Lock"));
    EXPECT_TRUE(!Shows(*champion, "Band") && Shows(*champion, "Lock"));
    SelectFaction(DARK);
    // The footman's card must be gone as well as the orc's there: the dark army replaces the light
    // one in the list and is not added to it.
    EXPECT_TRUE(!Find(CardOf(*footman)) && Find(CardOf(*Rule<UnitType>("ShieldOrc"))));
    LookAt("army-dark");
    Tap("ScrollsTab");
    Wait(2);
    LookAt("army-scrolls");
    EXPECT_GT(booksPanel.Color.A, dimmed) << "only scrolls are improved with books";
    // The tab's number is 3 and the dark faction's is 2. Both entries must be there, though the
    // faction was chosen before the tab.
    EXPECT_EQ(*Get<ScreenDispatcher>().ActiveLocation().Value().second,
              (std::map<std::string, int>{{"Scroll", 3}, {"Faction", 2}}));
    Tap("HeroesTab");
    Wait(2);
    EXPECT_EQ(Get<ArmyListView>().Group(ArmyItemType::Hero).Header->AnchoredPosition().x, 0)
        << "the header is back over its first card";
}

TEST_F(ArmyTest, WhatIsNewInTheDarkArmyIsMarkedAsSoonAsThePlayerMayLeadIt) {
    AtServer([&] { Player.Account().Units->NewUnits.Add(Rule<UnitType>("ShieldOrc")); });
    Start();
    SelectFaction(DARK);
    GoTo(LocationType::Army);
    Wait(3);
    // Looks the objects up again at each call, so the same check serves before and after the pack
    // arrives.
    const auto isMarked = [] {
        return Find("DarkNews") && FindNearest(Find("UnitsTab")->GetTransform(), [](SceneObject& object) {
                   return object.Name == "New" && object.IsActive();
               });
    };
    // The unit is already new and its faction selected, so what the mark still waits for is the
    // pack that is added below.
    EXPECT_FALSE(isMarked());
    PersistentFeaturePacksRepository::Packs packs;
    // An infinite pack keeps the test free of the clock.
    packs.Add(FeaturePackEffectEnum::ChangeFaction, New<FeaturePackData>())->ExpireType =
        FeaturePackExpireEnum::Infinite;
    Get<PersistentFeaturePacksRepository>().SetData(packs);
    Wait(0.1);
    EXPECT_TRUE(isMarked());
}

TEST_F(ArmyTest, ACardOpensWhatThePlayerHasAndExplainsTheOthers) {
    Start();
    GoTo(LocationType::Army);
    Wait(3);
    const Ref<UnitType> hero = Rule<UnitType>("Paladin");
    Tap(CardOf(*Rule<UnitType>("StagRider")));
    Wait(1);
    // The rider is not the player's yet, so the tap leaves the section open and a text tells where
    // the unit is unlocked.
    EXPECT_TRUE(IsAt(LocationType::Army));
    EXPECT_THAT(ShownTexts(), testing::Contains("Unlocked in: Copper II (Light)"));
    Tap("Scenery");
    Tap(CardOf(*hero));
    Wait(1);
    EXPECT_TRUE(IsAt(LocationType::EntityInfo));
    EXPECT_EQ(Get<entity::EntityInfoScreenModel>().Selection().Value().Prototype->Id, hero->Id);
    PressBack();
    Wait(2);
    EXPECT_TRUE(IsAt(LocationType::Army) && Find(CardOf(*hero)));
}

TEST_F(ArmyTest, TheListFollowsWhatIsBoughtAndGiven) {
    Start();
    GoTo(LocationType::Army);
    Wait(3);
    const Ref<UpgradeLevel> next = Get<ClientUpgradesUtils>().GetNextUpgrade(*Rule<UnitType>("Paladin"));
    // Asks the purse at each call, because the number of cards may differ once the upgrade is
    // done.
    const auto held = [&] { return Player.Purse().Amount(ProductItemTypeEnum::CARD, next->Card->Id); };
    EXPECT_THAT(ShownTexts(), testing::Contains(fmt::format("{}/{}", held(), next->CostCards)));

    const Ref<Prototype> paladin = Get<BattleDictionaryDataSource>().UnitTypesDictionary()[next->OwnerId];
    // The task is started without being awaited, and the wait below gives it time to finish.
    TaskUtils::HVForget(Get<EntityInfoUpgradeRepository>().UpgradeEntityAsync(paladin, next));
    Wait(1);
    // Asked for again with the same prototype: if the former upgrade had level 5, this one must
    // have level 6, and the card must show its cost beside the present number of cards.
    const Ref<UpgradeLevel> third = Get<ClientUpgradesUtils>().GetNextUpgrade(*paladin);
    EXPECT_EQ(third->Level, next->Level + 1);
    EXPECT_THAT(ShownTexts(), testing::Contains(fmt::format("{}/{}", held(), third->CostCards)));
}

}  // namespace
}  // namespace zarn::army
