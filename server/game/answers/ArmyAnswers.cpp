#include "server/game/GameServer.h"
#include "shared/protocol/account/UserConfiguration.h"

namespace zarn::server {
namespace {

/// Items have three levels; who wears them needs level 5 for the last one.
Ref<EquipmentConfiguration> LimitsOfEquipment() {
    constexpr int kFirstLevel = 1, kLastLevel = 3, kWearersLevel = 5;
    const Ref<EquipmentConfiguration> limits = New<EquipmentConfiguration>();
    limits->CommonMaxLvl = limits->RareMaxLvl = limits->EpicMaxLvl = kLastLevel;
    for (const RarityEnum rarity : {RarityEnum::NORMAL, RarityEnum::RARE, RarityEnum::UNIQUE})
        limits->RarityConfigs.Add(rarity, New<RarityConfig>(kFirstLevel, kLastLevel, kWearersLevel));
    return limits;
}

const Feature kArmy{{
    .Switches = {CommonFeature::EQUIPMENT_MAX_UPGRADE},
    .Configure =
        [](GameServer&, UserConfiguration& configuration) {
            configuration.EquipmentConfiguration = LimitsOfEquipment();
        },
}};

}  // namespace
}  // namespace zarn::server
