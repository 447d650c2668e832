#include "server/content/reading/RequiredFields.h"

namespace zarn::server {
namespace {

struct RequiredFields {
    std::string_view Class;
    std::initializer_list<std::string_view> Fields;
};

constexpr RequiredFields kRequiredFields[] = {
    // Rules
    {"BuildingLevelType", {"Life"}},
    {"BuildingType", {"Fraction", "Levels", "ModelName"}},
    {"UnitType", {"States"}},

    // Outside battles
    {"AvatarElement", {"Name", "Sprite"}},
    {"BattleType", {"MissionType", "PlayersConfig"}},
    {"Chapter", {"FactionEnum", "DivisionProxy", "Name"}},
    {"ChestItem", {"Type"}},
    {"ChestType", {"NameStringId", "Icon"}},
    {"Currency", {"Name", "Desc"}},
    {"Division", {"Faction", "League"}},
    {"EntranceReward", {"EntranceEnum", "UniversalReward"}},
    {"FeaturePackType", {"EffectType", "ExpireType"}},
    {"Goal", {"GoalType"}},
    {"Goods", {"Name", "Icon", "Products", "CostType"}},
    {"MainScreenQuestType", {"ProductsReward"}},
    {"MapDescription", {"File"}},
    {"Milestone", {"DivisionNumber"}},
    {"MilestoneElement", {"MilestoneId", "TalentTypeId"}},
    {"MissionDescription", {"Name", "Desc", "BattleType", "PlayersConfig", "Map", "Gai"}},
    {"PrizeScaleType", {"Type"}},
    {"PrizeStepType", {"ProductsReward"}},
    {"ProxyEntity", {"EntityId"}},
    {"QuestType", {"ProductsReward"}},
    {"Sale", {"SaleId", "ClientSaleId"}},
    {"SalePreset", {"Goods", "SaleId"}},
    {"ShopGroup", {"Name"}},
    {"TalentType", {"Rarity"}},
    {"UniversalReward", {"Type"}},
    {"UpgradeQuestType", {"ProductsReward"}},
};

}  // namespace

std::initializer_list<std::string_view> RequiredFieldsOf(std::string_view className) {
    for (const auto& [name, fields] : kRequiredFields) {
        if (name == className) return fields;
    }
    return {};
}

}  // namespace zarn::server
