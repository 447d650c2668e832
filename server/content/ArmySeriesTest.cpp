#include "server/content/ArmySeries.h"

#include <gmock/gmock.h>

#include <set>

#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"
#include "server/content/Content.h"
#include "server/content/DictionaryFiles.h"
#include "server/content/reading/Catalog.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/dictionaries/Dictionaries.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentSets.h"
#include "shared/wire/records/FieldNumbers.h"
#include "shared/wire/records/ProxyEntity.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

const Content& Standard() { return Content::Standard(); }

/// The levels of one owner, the lowest first.
std::vector<Ref<UpgradeLevel>> ChainOf(const Entity& owner, UpgradeTypeEnum type) {
    std::vector<Ref<UpgradeLevel>> chain;
    for (const Ref<UpgradeLevel>& level : Standard().All<UpgradeLevel>()) {
        if (level->Type == type && level->OwnerId == owner.Id) chain.push_back(level);
    }
    return chain;
}

void CheckCard(const CardType& card, int ownerId) {
    EXPECT_EQ(card.EntityId, ownerId);
    EXPECT_TRUE(Standard().Find<Division>(card.Division)) << card.Division;
    EXPECT_LE(card.Rarity, RarityEnum::UNIQUE);
    EXPECT_TRUE(card.Name.Str().starts_with("{#") && card.Desc.Str().starts_with("{#"));
}

/// Clients can only show changes of fields that they find by these names.
void CheckChanges(const Array<Ref<FunctionDescriptor>>& changes) {
    EXPECT_GT(changes.Length(), 0);
    for (const Ref<FunctionDescriptor>& change : changes) {
        EXPECT_EQ(change->FunctionName, FunctionNames::Add);
        const RecordType* type = RecordType::FindById(Wire::Entity, change->EntityType);
        ASSERT_TRUE(type);
        const Row* field = FindField(*type, change->FieldName);
        EXPECT_TRUE(field && change->FieldName == field->Name) << change->ToString();
        EXPECT_TRUE(Standard().Names().HasId(*type, change->EntityId)) << change->ToString();
    }
}

template <class Type>
void CheckChains(UpgradeTypeEnum upgrade) {
    for (const Ref<Type>& owner : Standard().All<Type>()) {
        const bool isListed = owner->AvailableEnum != EntityAvailableEnum::NOT_AVAILABLE_AT_ALL;
        const std::vector<Ref<UpgradeLevel>> chain = ChainOf(*owner, upgrade);
        SCOPED_TRACE(*Standard().Names().NameOf(Type::Record.Name, owner->Id));
        ASSERT_EQ(chain.empty(), !isListed) << "Upgrades.json has whatever can be had, and nothing else";
        if (!isListed) continue;
        EXPECT_TRUE(chain.size() >= 5 && chain.size() <= 10);
        CheckCard(*chain[0]->Card, owner->Id);
        EXPECT_EQ(chain[0]->ScrollXp, 0);
        for (std::size_t i = 0; i < chain.size(); ++i) {
            EXPECT_EQ(chain[i]->Level, static_cast<int>(i) + 1);
            EXPECT_EQ(chain[i]->Card, chain[0]->Card);
            EXPECT_EQ(chain[i]->CostHard, 0);
            EXPECT_TRUE(chain[i]->ReqLeague == 0 || Standard().Find<League>(chain[i]->ReqLeague));
            if (i > 0) CheckChanges(chain[i]->Actions);
        }
    }
}

TEST(ArmySeries, EverythingInTheArmyHasACardAndLevelsThatMakeItBetter) {
    CheckChains<UnitType>(UpgradeTypeEnum::UNIT);
    CheckChains<BuildingType>(UpgradeTypeEnum::BUILDING);
    CheckChains<ScrollType>(UpgradeTypeEnum::SCROLL);
}

/// The client's list of leagues finds buildings by that.
TEST(ArmySeries, TheLevelsOfABuildingNameTheDivisionOfItsCard) {
    const auto& shipyard = Standard().Get<BuildingType>("Shipyard");
    ASSERT_TRUE(shipyard.Levels[0]->DivisionProxy);
    EXPECT_EQ(shipyard.Levels[0]->DivisionProxy->EntityId, Standard().Get<CardType>("ShipyardCard").Division);
}

TEST(ArmySeries, ALevelAddsItsShareOfTheFirstOne) {
    const UnitType& footman = Standard().Get<UnitType>("Footman");
    int life = 0;
    for (const Ref<UpgradeLevel>& level : ChainOf(footman, UpgradeTypeEnum::UNIT)) {
        for (const Ref<FunctionDescriptor>& change : level->Actions) {
            if (change->FieldName == "Life") life += change->Value;
        }
    }
    EXPECT_NEAR(life, 7 * 5 * footman.Life / 100.0, 0.5);
    const auto& skeletonsToo = Standard().Get<UpgradeLevel>("Necromancer2").Actions;
    EXPECT_TRUE(std::ranges::any_of(
        skeletonsToo, [](const auto& change) { return change->EntityId == UnitType::SCELETON_ID; }));
}

TEST(ArmySeries, ASetFillsTheSlotsOfEachOfItsWearers) {
    std::map<std::pair<int, int>, std::map<int, int>> highest;  // level, by wearer and set, and category
    for (const Ref<EquipmentLevelType>& item : Standard().All<EquipmentLevelType>()) {
        EXPECT_TRUE(item->ItemName.Str().starts_with("{#"));
        for (const auto& [wearerId, actions] : item->ActionsByTypeId) {
            const Ref<UnitType> wearer = Standard().Find<UnitType>(wearerId);
            ASSERT_TRUE(WornEquipment::CanEquipItem(*wearer, *item));
            CheckChanges(actions->Actions);
            int& level = highest[{wearerId, actions->SetId}][item->Category->Id];
            level = std::max(level, item->Level);
        }
    }
    std::set<int> wearers;
    const EquipmentSetLevels sets = EquipmentSets::GetLevels(Standard().All<EquipmentLevelSet>());
    for (const auto& [key, categories] : highest) {
        const auto& [wearerId, setId] = key;
        EXPECT_TRUE(wearers.insert(wearerId).second) << "has two sets";
        const UnitType& wearer = *Standard().Find<UnitType>(wearerId);
        EXPECT_GE(static_cast<int>(categories.size()),
                  WornEquipment::GetSlotsCount(WornEquipment::GetCardTypeEnumByEntityId(wearer)));
        std::set<std::string> fields;
        for (const Ref<EquipmentLevelSet>& level : sets[setId]) {
            CheckChanges(level->Actions);
            EXPECT_TRUE(fields.insert(level->Actions[0]->FieldName.Str()).second) << "only the lowest counts";
        }
        EXPECT_EQ(sets[setId].Count(), categories.begin()->second);
    }
    for (const Ref<UnitType>& unit : Standard().All<UnitType>())
        EXPECT_TRUE(!unit->Hero() || wearers.contains(unit->Id))
            << *Standard().Names().NameOf(UnitType::Record.Name, unit->Id)
            << " wears nothing of Equipment.json";
}

TEST(ArmySeries, WhoeverHadTheOwnerUnderAnotherIdHasItsCardsAndLevels) {
    const TestFolder folder;
    WriteFile(folder.Path / "Equipment.json", "{}");
    WriteFile(folder.Path / "Upgrades.json", R"({"Unit": {
        "Class": "UnitType", "Type": "UNIT", "Adds": {}, "Levels": [{}, {}], "Cards": {"NORMAL": [["Heir"]]}}})");
    Catalog catalog;
    catalog.AddTables(ParseContent(R"({"UnitType": {"Heir": {"Id": 2, "FormerId": [1, 7]}}})", "Army"),
                      "Army");
    const ArmySeries army(folder.Path, catalog);
    EXPECT_EQ(catalog.FindById(CardType::Record, 7), catalog.Find("CardType", "HeirCard")->Record);
    EXPECT_EQ(catalog.FindById(UpgradeLevel::Record, 702), catalog.Find("UpgradeLevel", "Heir2")->Record);
}

}  // namespace
}  // namespace zarn::server
