/*
 * Tests the tools for looking at rules, offers, delta fields and generated code, without a server.
 * A shared fixture holds a configuration with one unit, which the tests extend, empty or pass on
 * to the source they check. Data sources are fed by SetUnfilteredData and then asked whether they
 * are ready. The generator is judged by pieces of its text, and by the file it writes into a
 * temporary folder.
 */
#include <gmock/gmock.h>

#include "client/data/tools/BaseConfigurationDataSource.h"
#include "client/data/tools/ClassInstanceGenerator.h"
#include "client/data/tools/OfferPreviewData.h"
#include "core/app/ApplicationUtils.h"
#include "core/collections/DictionaryUtils.h"
#include "core/testing/TestLog.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/DeltaFields.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

class ToolsTest : public testing::Test {
 protected:
    ToolsTest() {
        m_unit->Id = 1;
        // No test turns this feature on, so the unit shows up only where data is served without a
        // filter.
        m_unit->FeatureToggle = 12345;
    }
    // Ties the level to the fixture's unit through type and owner id. Levels are stored in the
    // order of the calls, not by number.
    Ref<UpgradeLevel> AddLevel(int number) {
        const Ref<UpgradeLevel> level = m_rules->Upgrades.Add(New<UpgradeLevel>());
        level->Type = UpgradeTypeEnum::UNIT;
        level->OwnerId = m_unit->Id;
        level->Level = number;
        return level;
    }

    TestLog m_log;
    // Must be declared before m_unit, whose initializer adds the unit to these rules.
    const Ref<BaseConfiguration> m_rules = New<BaseConfiguration>();
    const Ref<UnitType> m_unit = m_rules->UnitTypes.Add(New<UnitType>());
};

TEST_F(ToolsTest, AConfigurationIsServedWithoutFilterAndWithItsLevelsInOrder) {
    // Level 3 is added before level 2 on purpose: the expected order below can then come only from
    // sorting.
    const Ref<UpgradeLevel> third = AddLevel(3), second = AddLevel(2);
    BaseConfigurationDataSource source(m_rules);
    EXPECT_TRUE(source.IsReady() && source.Upgrades->IsReady());
    EXPECT_EQ(source.Entities->UnitTypesDictionary()[1], m_unit);
    EXPECT_THAT(source.Upgrades->UpgradeUnits()[m_unit]->UpgradeLevels, testing::ElementsAre(second, third));

    // A reset takes back the readiness but leaves the data, so the one unit can still be counted.
    source.Reset();
    EXPECT_FALSE(source.IsReady() || source.Entities->IsReady());
    EXPECT_EQ(source.Entities->UnitTypes().Count(), 1);
}

TEST_F(ToolsTest, ALevelWithoutAnOwnerIsRefused) {
    const Ref<UpgradeLevel> level = AddLevel(1);
    // The owner id 1 belongs to a unit. As a scroll level it points to a scroll that does not
    // exist, so the lookup of the key fails.
    level->Type = UpgradeTypeEnum::SCROLL;
    EXPECT_THROW(BaseConfigurationDataSource{m_rules}, HVKeyNotFoundException);
    // An empty type names no kind of owner at all, and is refused with a different exception.
    level->Type = {};
    EXPECT_THROW(BaseConfigurationDataSource{m_rules}, ArgumentOutOfRangeException);
}

TEST_F(ToolsTest, OffersToLookAtComeFromATextAndTheGoodsOfTheShop) {
    const OfferJson offers = OfferJsonParser::Parse(
        R"({"List": [{"id": 3, "key": "Winter", "isOn": true, "clientOfferId": "TwoPacks",
                      "salePresetOfferData": [{"id": 1, "duration": 60}]}]})");
    ASSERT_EQ(offers.List.size(), 1);
    EXPECT_TRUE(offers.List[0].IsOn && offers.List[0].ClientOfferId == "TwoPacks");
    EXPECT_EQ(offers.List[0].SalePresetOfferData.at(0).Duration, 60);
    // This is valid JSON, but an array has no "List" to ask for.
    EXPECT_ANY_THROW(OfferJsonParser::Parse("[]"));

    const auto shop = std::make_shared<ShopDictionaryDataSource>();
    const auto rules = New<ShopDictionary>();
    // Two goods against three prices show that the mock stops at the end of the shop. Products is
    // set because the mock reads its items.
    for (int i = 0; i < 2; ++i) rules->Goods.Add(New<Goods>())->Products = New<Products>();
    shop->SetUnfilteredData(rules);
    const Task<List<Ref<SalePreset>>> presets = MockSalePresetsProvider(shop).GetSalePresetsAsync({});
    EXPECT_EQ(presets.Result().Count(), 2);
    EXPECT_EQ(presets.Result()[1]->CostType->Id, int{Currency::ID_SOFT});
}

TEST_F(ToolsTest, TheTestLinesNeedTheFirstUnit) {
    const auto entities = std::make_shared<BattleDictionaryDataSource>();
    DeltaFieldsTestDataSource lines(entities);
    const auto battle = New<BattleDictionary>();
    entities->SetUnfilteredData(battle);
    // The entities are there but hold no unit 1, so the source has nothing to hang its lines on.
    EXPECT_FALSE(lines.IsReady());

    battle->UnitTypes.Add(m_unit);
    entities->SetUnfilteredData(battle);
    ASSERT_TRUE(lines.IsReady());
    EXPECT_EQ(lines.UnitDeltaFieldValues()[1]->Entity, m_unit);
    DeltaFieldValue& line = *lines.UnitDeltaFieldValues()[1];
    EXPECT_EQ(&lines.TemplateOf(line), lines.DeltaFieldTemplates()[1].get());
    // Neither of the two templates has the id 77, which leads to the invalid one.
    line.TemplateId = 77;
    EXPECT_EQ(lines.TemplateOf(line).TemplateName, "delta_field_unknown");

    lines.Dispose();
    entities->SetUnfilteredData(battle);
    // Had the source still listened, this second load would have added two more lines.
    EXPECT_EQ(lines.UnitDeltaFieldValues().Count(), 2);
}

TEST_F(ToolsTest, TheGeneratorWritesEachClassOnceAndEachRecordWithItsOwnValues) {
    for (const int id : {4, 5}) m_rules->DeltaFieldGroups.Add(New<DeltaFieldGroup>())->Id = id;
    m_rules->UnitTypes.Reset();
    const std::string code = ClassInstanceGenerator::InstanceCode(BaseConfiguration::Record, *m_rules);

    // The defaults in the signature are the values of the first group met, hence the 4.
    const std::size_t method =
        code.find("public static DeltaFieldGroup CreateDeltaFieldGroup(Int32 GroupIndex = 0, Int32 Id = 4, ");
    ASSERT_NE(method, std::string::npos) << code;
    // The last factory method of this class is the one just found, so the group with the id 5
    // brought no second one.
    EXPECT_EQ(code.rfind("public static DeltaFieldGroup "), method);
    EXPECT_THAT(
        code, HasSubstr("\n{\n    return new DeltaFieldGroup()\n    {\n        GroupIndex = GroupIndex,\n"));
    EXPECT_THAT(code, HasSubstr("}\n\nBaseConfiguration = CreateBaseConfiguration(\n"));
    // Each call writes out its values even where they equal the defaults. The second group differs
    // by its 5.
    EXPECT_THAT(code, HasSubstr(R"(
    new List<DeltaFieldGroup>()
    {
        {CreateDeltaFieldGroup(
            0,
            4,
            0,
            0
        )},
        {CreateDeltaFieldGroup(
            0,
            5,
)"));
    EXPECT_THAT(code, EndsWith("\n);"));
}

TEST_F(ToolsTest, TheGeneratorStopsAtACycle) {
    const Ref<UpgradeLevel> level = AddLevel(1);
    level->Lvl = 77;
    // The level now requires itself, which would never end if the generator followed it.
    level->ReqLvl = level;
    const std::string code = ClassInstanceGenerator::InstanceCode(UpgradeLevel::Record, *level);
    level->ReqLvl = nullptr;
    // The same text with a real null shows that the repeated level was written as null.
    EXPECT_EQ(code, ClassInstanceGenerator::InstanceCode(UpgradeLevel::Record, *level));
    EXPECT_THAT(code, HasSubstr("\n    77,\n"));
}

TEST_F(ToolsTest, TheGeneratorWritesItsFileOnlyInTheEditor) {
    namespace fs = std::filesystem;
    const TestFolder folder;
    const Platform platform("test", folder.Path);
    // Takes the current folder before it is changed below. Declared after the folder, it is
    // destroyed first, so the process has left the temporary folder by the time that goes.
    const Subscription restore([before = fs::current_path()] {
        fs::current_path(before);
        ApplicationUtils::ClassInitiate();
    });
    // ROOT_PATH is relative, so this sends the output into the temporary folder.
    fs::current_path(folder.Path);
    DeltaFieldTemplate line;
    line.FieldName = "gold";

    ClassInstanceGenerator::GenerateInstanceCode(line);
    EXPECT_FALSE(fs::exists(ClassInstanceGenerator::ROOT_PATH));

    ApplicationUtils::ClassInitiate(RuntimePlatform::LinuxEditor);
    ClassInstanceGenerator::GenerateInstanceCode(line);
    const fs::path file = fs::directory_iterator(ClassInstanceGenerator::ROOT_PATH)->path();
    // The class name is followed by the time, which begins with the year.
    EXPECT_THAT(file.filename().string(), StartsWith("DeltaFieldTemplate_20"));
    EXPECT_THAT(*ReadFile(file), HasSubstr("\n    \"gold\",\n"));
}

}  // namespace
}  // namespace zarn
