#include "client/data/locations/LocationConverter.h"

#include <gmock/gmock.h>

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {
namespace {

class LocationConverterTest : public testing::Test {
 protected:
    struct NoAcademy : IAcademyMissionsRepository {
        List<Ref<MissionDescription>> AcademyMissions() const override { return Present; }
    };

    LocationConverterTest() {
        m_app.Missions->Missions = {New<MissionDescription>(), New<MissionDescription>()};
        m_app.Missions->Missions[0]->Id = 12;
        m_app.Missions->Missions[1]->Id = 13;
        m_app.Missions->Missions[1]->FeatureToggle = 987654;
        m_app.Profile->Account->Units->OpenUnits.Add(m_unit);
        m_app.Profile->Account->Equipment->Equipments.Set(m_item, 1);
        m_app.LogOn();
    }
    ScreenLocationData Convert(const std::vector<Text>& location) {
        const LocationConverter converter(
            {.Missions = m_app.Services.Resolve<MissionDictionaryDataSource>(),
             .Academy = std::make_shared<NoAcademy>(),
             .Features = m_app.Services.Resolve<PersistentFeatureToggleRepository>(),
             .Entities = m_app.Services.Resolve<EntityResolver>(),
             .Equipment = m_app.Services.Resolve<PersistentEquipmentData>(),
             .States = m_app.Services.Resolve<PersistentEntityStatesModel>()});
        return converter.GetScreenLocationData(location);
    }
    std::string Refusal(const std::vector<Text>& location) {
        try {
            Convert(location);
            return "none";
        } catch (const HVLocationConverterException& refusal) {
            return refusal.what();
        }
    }

    TestLog m_log;
    TestAppWithData m_app;
    const Ref<UnitType> m_unit = m_app.BattleRules->UnitTypes[0];
    const Ref<EquipmentLevelType> m_item = m_app.Equipment->EquipmentLevelTypes[0];
    const Text m_unitId = std::to_string(m_unit->Id), m_itemId = std::to_string(m_item->Id);
};

TEST_F(LocationConverterTest, ReadsPlacesWithTheirArguments) {
    EXPECT_EQ(Convert({"mission", " 12"}).As<MissionDataToGo>()->MissionId, 12);
    EXPECT_EQ(Convert({"Academy"}).LocationType, LocationType::Academy);
    EXPECT_EQ(Convert({"Url", "https://example.org/a%20b?c=d"}).As<UrlDataToGo>()->Url,
              "https://example.org/a%20b?c=d");
    EXPECT_FALSE(Convert({"BattlePass", "Quests"}).As<BattlePassDataToGo>()->HasQuestsGroup);
    EXPECT_EQ(Convert({"BattlePass", "2", "weekly"}).As<BattlePassDataToGo>()->QuestGroup,
              QuestGroupEnum::WEEKLY);
    const ScreenLocationData info = Convert({"EntityInfo", "Hero", m_unitId, m_itemId});
    EXPECT_EQ(info.As<EntityInfoDataToGo>()->Prototype, m_unit);
    EXPECT_EQ(info.As<EntityInfoDataToGo>()->Equipment, m_item);
}

TEST_F(LocationConverterTest, RefusesWhereThePlayerCannotGo) {
    const std::pair<std::vector<Text>, const char*> cases[] = {
        {{}, "Location type can't be empty"},
        {{"Moon"}, "Incorrect location type"},
        {{"Mission", "x"}, "Incorrect missionId"},
        {{"Mission", "13"}, "Mission is unavailable"},
        {{"Academy", "12"}, "Incorrect missionId to go"},
        {{"Url"}, "hasn't url"},
        {{"Url", "example.org"}, "Incorrect url"},
        {{"Url", "https://example.org/a b"}, "Incorrect url"},
        {{"BattlePass", "Shop"}, "Incorrect BattlePass Tab type"},
        {{"EntityInfo", "Unit"}, "hasn't enough data"},
        {{"EntityInfo", "Scroll", "987654"}, "Could not find Prototype"},
        {{"EntityInfo", "Unit", m_unitId, "987654"}, "No equip item"}};
    for (const auto& [location, why] : cases) EXPECT_THAT(Refusal(location), testing::HasSubstr(why));
    m_app.Get<PersistentEntityStatesModel>().SetEntityState(*m_unit, EntityAvailabilityState::Preview);
    EXPECT_THAT(Refusal({"EntityInfo", "Unit", m_unitId}), testing::HasSubstr("not available for upgrade"));
}

}  // namespace
}  // namespace zarn
