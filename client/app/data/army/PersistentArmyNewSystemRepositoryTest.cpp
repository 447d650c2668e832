/*
 * Checks which prototypes count as new, running the repository on the test app's rules and
 * account, with one TestArmyFacts object filling three of its five sources. The fixture logs on
 * before it builds the repository. Each test then fills the account and the facts, calls
 * Initialize, and compares what Marked returns as things are marked as old.
 */
#include "client/app/data/army/PersistentArmyNewSystemRepository.h"

#include <gmock/gmock.h>

#include "client/app/data/army/testing/TestArmyFacts.h"
#include "client/app/data/sources/SessionDataSources.h"
#include "client/app/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn {
namespace {

using testing::ElementsAre;

class ArmyNewSystemTest : public testing::Test {
 protected:
    ArmyNewSystemTest() {
        m_app.LogOn();
        m_news.emplace(m_facts, m_app.Services.Resolve<AccountDataSource>(),
                       m_app.Services.Resolve<BattleDictionaryDataSource>(), m_facts, m_facts);
    }
    ~ArmyNewSystemTest() override { m_news->Dispose(); }

    const std::vector<Ref<Entity>>& Marked() { return m_news->PrototypesWithSomethingNew().Items(); }

    TestLog m_log;
    TestAppWithData m_app;
    Account& m_account = *m_app.Profile->Account;
    const Ref<UnitType> m_unit = m_app.BattleRules->UnitTypes[0];
    const std::shared_ptr<TestArmyFacts> m_facts = std::make_shared<TestArmyFacts>();
    // Optional because it can be built only after LogOn has run in the constructor's body.
    std::optional<PersistentArmyNewSystemRepository> m_news;
};

TEST_F(ArmyNewSystemTest, AUnitKeepsItsMarkWhileItOrAnItemForItIsNew) {
    const Ref<EquipmentLevelType> sword = New<EquipmentLevelType>(), shield = New<EquipmentLevelType>();
    shield->Id = 1;
    m_facts->Wearers = {m_unit};
    m_facts->Storage.Set(shield, 1);
    m_account.Units->NewUnits.Add(m_unit);
    m_account.Equipment->NewEquipments.Add(sword);
    m_news->Initialize();
    // The sword is new through the account before Initialize, the shield through this event after
    // it, so both ways in are covered.
    m_facts->OnNewItemAdded.Raise(shield);

    m_news->MarkUnitOrScrollAsOld(m_unit);
    m_news->MarkItemAsOld(sword);
    // The unit and the sword are old by now. The shield alone keeps the mark, since Wearers names
    // the unit for it.
    EXPECT_THAT(Marked(), ElementsAre(m_unit));
    EXPECT_TRUE(m_news->HasArmySomethingNew().Value());
    // Leaving the storage is enough to clear the mark; the shield is never marked as old.
    m_facts->Storage.Remove(shield);
    EXPECT_THAT(Marked(), ElementsAre());
    EXPECT_FALSE(m_news->HasArmySomethingNew().Value());
}

TEST_F(ArmyNewSystemTest, ABuildingIsNewUntilAllItsLevelsAreSeen) {
    const auto& buildings = m_app.BattleRules->BuildingTypes;
    const Ref<BuildingType> building =
        *std::ranges::find_if(buildings, [](const auto& one) { return one->Levels.Count() > 1; });
    m_account.Buildings->NewBuildings.Add(building->Levels[0]);
    m_facts->Entities = {building->Levels[1]};
    m_news->Initialize();
    m_news->AddNewPrototype(*building->Levels[1]);

    m_news->MarkBuildingLevelTypeAsOld(building->Levels[0]);
    EXPECT_THAT(Marked(), ElementsAre(building));
    m_news->MarkBuildingLevelTypeAsOld(building->Levels[1]);
    EXPECT_THAT(Marked(), ElementsAre());
}

TEST_F(ArmyNewSystemTest, AnAccountThatDoesNotFitTheRulesHasNothingNew) {
    m_account.Units->NewUnits.Add(m_unit);
    // The unit comes from the rules, but this level does not. That one misfit leaves nothing
    // marked, though the repository still becomes ready.
    m_account.Buildings->NewBuildings.Add(New<BuildingLevelType>());
    m_news->Initialize();
    EXPECT_TRUE(m_news->IsReady());
    EXPECT_THAT(Marked(), ElementsAre());
}

}  // namespace
}  // namespace zarn
