/*
 * Gives the converter lists of words, the kind of place first and its arguments after it, and
 * checks either the typed data that comes back or the text of the refusal. The fixture supplies
 * missions 12 and 13, a unit with id 5, and an item with id 8 in the storage. Convert builds a new
 * converter on each call from the shared facts.
 */
#include "client/app/data/locations/LocationConverter.h"

#include <gmock/gmock.h>

#include "client/app/config/FeatureToggles.h"
#include "client/app/data/army/testing/TestArmyFacts.h"
#include "client/app/data/locations/DataToGo.h"
#include "client/app/data/sources/DictionaryDataSources.h"
#include "client/app/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {
namespace {

class LocationConverterTest : public testing::Test {
 protected:
    // With no academy missions, "Academy" with 12 is refused although mission 12 exists.
    struct NoAcademy : IAcademyMissionsRepository {
        List<Ref<MissionDescription>> AcademyMissions() const override { return Present; }
    };

    LocationConverterTest() {
        m_app.Missions->Missions = {New<MissionDescription>(), New<MissionDescription>()};
        m_app.Missions->Missions[0]->Id = 12;
        m_app.Missions->Missions[1]->Id = 13;
        // Besides the id, this toggle is all that sets mission 13 apart from 12, and it is why 13
        // is expected to be unavailable.
        m_app.Missions->Missions[1]->FeatureToggle = 987654;
        m_app.LogOn();
        m_unit->Id = 5;
        m_item->Id = 8;
        m_army->Entities = {m_unit};
        m_army->Storage.Set(m_item, 1);
    }
    ScreenLocationData Convert(const std::vector<Text>& location) {
        const LocationConverter converter(
            m_app.Services.Resolve<MissionDictionaryDataSource>(), std::make_shared<NoAcademy>(),
            m_app.Services.Resolve<PersistentFeatureToggleRepository>(), m_army, m_army, m_army);
        return converter.GetScreenLocationData(location);
    }
    // Gives "none" when nothing was refused, so the substring check then fails with a readable
    // text. Exceptions of other types pass through and fail the test.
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
    const std::shared_ptr<TestArmyFacts> m_army = std::make_shared<TestArmyFacts>();
    const Ref<UnitType> m_unit = New<UnitType>();
    const Ref<EquipmentLevelType> m_item = New<EquipmentLevelType>();
};

TEST_F(LocationConverterTest, ReadsPlacesWithTheirArguments) {
    // The lower-case word and the space before the number must both be accepted.
    EXPECT_EQ(Convert({"mission", " 12"}).As<MissionDataToGo>()->MissionId, 12);
    EXPECT_EQ(Convert({"Academy"}).LocationType, LocationType::Academy);
    // The address must come back as it was given, with "%20" still escaped.
    EXPECT_EQ(Convert({"Url", "https://example.org/a%20b?c=d"}).As<UrlDataToGo>()->Url,
              "https://example.org/a%20b?c=d");
    EXPECT_FALSE(Convert({"BattlePass", "Quests"}).As<BattlePassDataToGo>()->HasQuestsGroup);
    // The tab may also be a number, and the group's name may be in lower case.
    EXPECT_EQ(Convert({"BattlePass", "2", "weekly"}).As<BattlePassDataToGo>()->QuestGroup,
              QuestGroupEnum::WEEKLY);
    // "Hero" leads to the same UnitType that "Unit" finds in the refusals below.
    const ScreenLocationData info = Convert({"EntityInfo", "Hero", "5", "8"});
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
        {{"EntityInfo", "Scroll", "5"}, "Could not find Prototype"},
        {{"EntityInfo", "Unit", "5", "9"}, "No equip item"}};
    for (const auto& [location, why] : cases) EXPECT_THAT(Refusal(location), testing::HasSubstr(why));
    // Comes after the loop because the state holds for every entity: unit 5 is still found, but is
    // now refused for its state.
    m_army->State = EntityAvailabilityState::Preview;
    EXPECT_THAT(Refusal({"EntityInfo", "Unit", "5"}), testing::HasSubstr("not available for upgrade"));
}

}  // namespace
}  // namespace zarn
