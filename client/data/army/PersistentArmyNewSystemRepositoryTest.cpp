/*
 * Checks when a unit or a building counts as having something new, by the list of marked
 * prototypes and by the flag for the whole army. News that is there from the start is put into the
 * account before LogOn. Later news comes through the manipulator or the repository itself. Each
 * test then compares what is marked with what it expects.
 */
#include "client/data/army/PersistentArmyNewSystemRepository.h"

#include <gmock/gmock.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {
namespace {

using testing::ElementsAre;

class ArmyNewSystemTest : public testing::Test {
 protected:
    // The tests compare whole lists of marks, so an entry that the test account brought along
    // would make them fail.
    ArmyNewSystemTest() {
        m_account.Units->NewUnits.Clear();
        m_account.Units->NewPreviewUnits.Clear();
        m_account.Buildings->NewBuildings.Clear();
        m_account.Scrolls->NewScroll.Clear();
        m_account.Equipment->NewEquipments.Clear();
    }

    PersistentArmyNewSystemRepository& News() { return m_app.Get<PersistentArmyNewSystemRepository>(); }
    const std::vector<Ref<Entity>>& Marked() { return News().PrototypesWithSomethingNew().Items(); }

    Ref<EquipmentLevelType> ItemForTheUnit(int id) {
        const Ref<EquipmentLevelType> item = New<EquipmentLevelType>();
        item->Id = id;
        item->Type = CardTypeEnum::UNIT;
        // The key ties the item to m_unit. The actions stay empty, as no test here looks at
        // bonuses.
        item->ActionsByTypeId = {{m_unit->Id, New<EquipmentActions>()}};
        return item;
    }

    // The rules must hold at least one unit of the faction, because the result of the search is
    // dereferenced at once. Units without a Fraction are passed over.
    Ref<UnitType> FirstOf(FactionEnum faction) const {
        return *std::ranges::find_if(m_app.BattleRules->UnitTypes, [faction](const auto& unit) {
            return unit->Fraction && unit->Fraction->Type() == faction;
        });
    }

    // The order of these members matters: m_account and m_unit are read from m_app, so they must
    // stay below it. The log is built before the app and destroyed after it.
    TestLog m_log;
    TestAppWithData m_app;
    Account& m_account = *m_app.Profile->Account;
    const Ref<UnitType> m_unit = FirstOf(FactionEnum::LIGHT);
};

TEST_F(ArmyNewSystemTest, AUnitKeepsItsMarkWhileItOrAnItemForItIsNew) {
    const Ref<EquipmentLevelType> sword = ItemForTheUnit(1), shield = ItemForTheUnit(2);
    m_account.Units->NewUnits.Add(m_unit);
    m_account.Equipment->NewEquipments.Add(sword);
    m_app.LogOn();
    auto& army = m_app.Get<PersistentEntitiesManipulator>();
    // The sword is news from the account, while the shield becomes news after the log on.
    army.AddNewEquipmentItemToStorage(shield);

    News().MarkUnitOrScrollAsOld(m_unit);
    News().MarkItemAsOld(sword);
    // Two of the three reasons for the mark are gone here, and the shield alone still holds it.
    EXPECT_THAT(Marked(), ElementsAre(m_unit));
    EXPECT_TRUE(News().HasArmySomethingNew().Value());
    // The entity may be null because the item leaves the storage, and that path reads no wearer.
    army.RemoveItem(nullptr, shield, EquipmentItemEventArgs::kStorage);
    EXPECT_THAT(Marked(), ElementsAre());
    EXPECT_FALSE(News().HasArmySomethingNew().Value());
}

TEST_F(ArmyNewSystemTest, ABuildingIsNewUntilAllItsLevelsAreSeen) {
    const auto& buildings = m_app.BattleRules->BuildingTypes;
    // Two levels are needed, so that one can be seen while the other is still new.
    const Ref<BuildingType> building =
        *std::ranges::find_if(buildings, [](const auto& one) { return one->Levels.Count() > 1; });
    m_account.Buildings->NewBuildings.Add(building->Levels[0]);
    m_app.LogOn();
    News().AddNewPrototype(*building->Levels[1]);

    News().MarkBuildingLevelTypeAsOld(building->Levels[0]);
    EXPECT_THAT(Marked(), ElementsAre(building));
    News().MarkBuildingLevelTypeAsOld(building->Levels[1]);
    EXPECT_THAT(Marked(), ElementsAre());
}

TEST_F(ArmyNewSystemTest, TheArmyOfTheDarkIsNoNewsBeforeThePlayerMaySwitchToIt) {
    const Ref<UnitType> orc = FirstOf(FactionEnum::DARK);
    m_account.Units->NewUnits.Add(orc);
    m_app.LogOn();
    EXPECT_THAT(Marked(), ElementsAre(orc));
    // The unit is in the list of marks, yet the flag for the army leaves it out until a pack with
    // ChangeFaction is there.
    EXPECT_FALSE(News().HasArmySomethingNew().Value());

    const auto pack = New<FeaturePackData>();
    pack->ExpireType = FeaturePackExpireEnum::Infinite;
    m_app.Get<PersistentFeaturePacksRepository>().SetData({{FeaturePackEffectEnum::ChangeFaction, pack}});
    EXPECT_TRUE(News().HasArmySomethingNew().Value());
}

TEST_F(ArmyNewSystemTest, AnAccountThatDoesNotFitTheRulesHasNothingNew) {
    m_account.Units->NewUnits.Add(m_unit);
    // This level belongs to no building of the rules. It costs m_unit its mark too, though that
    // entry fits, and the repository still becomes ready.
    m_account.Buildings->NewBuildings.Add(New<BuildingLevelType>());
    m_app.LogOn();
    EXPECT_TRUE(News().IsReady());
    EXPECT_THAT(Marked(), ElementsAre());
}

}  // namespace
}  // namespace zarn
