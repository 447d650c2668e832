/*
 * Logs a test app on and checks what its sources hold afterwards. Tests that need other rules edit
 * BattleRules or Meta before a logon, because the lookup tables are built while the rules are
 * handed over. The sources are read from the app's container, so their binding and the following
 * between them are tested too.
 */
#include <gmock/gmock.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/app/sources/UpgradesDataSource.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"

namespace zarn {
namespace {

class DataSourcesTest : public testing::Test {
 protected:
    // Copies the first unit, so the new one shares its feature and differs in the id. Take an
    // unused id unless the logon is meant to fail.
    Ref<UnitType> AddUnit(int id) {
        const Ref<UnitType> unit = New<UnitType>(*m_app.BattleRules->UnitTypes[0]);
        unit->Id = id;
        return m_app.BattleRules->UnitTypes.Add(unit);
    }

    // Declared before the app, so it is built first and destroyed last.
    TestLog m_log;
    TestAppWithData m_app;
};

TEST_F(DataSourcesTest, WhatOurServerSendsMakesTheKeepersReadyAndANewLogonResetsThem) {
    m_app.LogOn();
    const auto names = [this](bool isReady) {
        std::vector<std::string> found;
        for (const auto& source : m_app.Services.ResolveAll<IAsyncDataSource>()) {
            if (source->IsReady() == isReady) found.emplace_back(source->TypeName());
        }
        return found;
    };
    EXPECT_THAT(names(true), testing::IsSupersetOf({"UpgradesDataSource", "PersistentLeaguesRepository",
                                                    "PersistentCardsRepository",
                                                    "PersistentCurrencyRepository", "PublicClanDataSource"}));
    EXPECT_THAT(m_log.Entries, testing::Each(testing::Not(testing::StartsWith("E"))));

    m_app.Get<AsyncDataSourcesResetController>().ResetAllAsyncDataSources();
    EXPECT_THAT(names(false),
                testing::IsSupersetOf({"UpgradesDataSource", "AccountDataSource", "MetaDictionaryDataSource",
                                       "PersistentLeaguesRepository"}));
    // Three ways to meet a reset: this source is not resettable and stays ready, the account loses
    // its flag but keeps its record, and the equipment forgets the record as well.
    EXPECT_TRUE(m_app.Get<ClanConfigurationDataSource>().IsReady());
    EXPECT_EQ(m_app.Get<AccountDataSource>().Account()->Id, m_app.Player->AccountId);
    EXPECT_EQ(m_app.Get<EquipmentConfigurationDataSource>().EquipmentConfiguration(), nullptr);
}

TEST_F(DataSourcesTest, AUnitWhoseFeatureIsOffIsListedAndUpgradedButNotLookedUp) {
    const Ref<UnitType> hidden = AddUnit(9001), racial = AddUnit(9002);
    hidden->FeatureToggle = 987654;
    const Ref<BuildingType> building = m_app.BattleRules->BuildingTypes[0];
    // The table of racial buildings reads place 1; an array with one entry would be passed over.
    racial->Barracks = {0, building->Levels[0]->Id};
    // Two rows for one owner must end in one UpgradeUnit with two levels.
    for (const int level : {2, 1}) {
        UpgradeLevel& upgrade = *m_app.Meta->UpgradeLevels.Add(New<UpgradeLevel>());
        upgrade.Type = UpgradeTypeEnum::UNIT;
        upgrade.OwnerId = hidden->Id;
        upgrade.Level = level;
    }
    m_app.LogOn();

    const auto& entities = m_app.Get<BattleDictionaryDataSource>();
    EXPECT_TRUE(entities.UnitTypes().Contains(hidden));
    EXPECT_FALSE(entities.UnitTypesDictionary().Contains(hidden->Id));
    EXPECT_EQ(entities.BuildingsByBuildingLevelsDictionary()[building->Levels[0]], building);
    EXPECT_TRUE(entities.RacialBuildingsUnitTypes()[building->Levels[0]].Contains(racial));
    const auto& upgrades = m_app.Get<UpgradesDataSource>().UpgradeUnits();
    EXPECT_EQ(upgrades[hidden]->UpgradeLevels.Count(), 2);
    EXPECT_FALSE(upgrades.Contains(racial));
}

TEST_F(DataSourcesTest, RulesWithAnIdTwiceAreRefused) {
    m_app.LogOn();
    // The first unit's id now stands twice. The second logon throws while indexing, before the
    // source sets itself ready, so the upgrades, which wait for it, are not rebuilt.
    AddUnit(m_app.BattleRules->UnitTypes[0]->Id);
    EXPECT_THROW(m_app.LogOn(), ArgumentException);
    EXPECT_FALSE(m_app.Get<BattleDictionaryDataSource>().IsReady());
    EXPECT_FALSE(m_app.Get<UpgradesDataSource>().IsReady());
}

}  // namespace
}  // namespace zarn
