#include "shared/protocol/equipment/EquipmentUtils.h"

namespace zarn {

int EquipmentUtils::getUpgradeDifferenceForRarity(RarityEnum rarity) {
    switch (rarity) {
        case RarityEnum::NORMAL:
            return UPGRADE_DIFFERENCE_FOR_COMMON_ITEM;
        case RarityEnum::RARE:
            return UPGRADE_DIFFERENCE_FOR_RARE_ITEM;
        case RarityEnum::EPIC:
            return UPGRADE_DIFFERENCE_FOR_EPIC_ITEM;
        default:
            return UPGRADE_DIFFERENCE_FOR_OTHER_ITEMS;
    }
}

int EquipmentUtils::calculateAllowedEquipmentLevel(int minEquipmentLevel, int maxEquipmentLevel,
                                                   int maxUnitLevel, int currentUnitLevel) {
    const int unitLevels = maxUnitLevel - MIN_UNIT_LEVEL;
    const int step = unitLevels == 0 ? 0 : (maxEquipmentLevel - minEquipmentLevel) * 100 / unitLevels;
    return minEquipmentLevel + step * (currentUnitLevel - MIN_UNIT_LEVEL) / 100;
}

int EquipmentUtils::calculateAllowedEquipmentLevel(int maxEquipmentLevel, int maxUnitLevel,
                                                   int currentUnitLevel) {
    return calculateAllowedEquipmentLevel(MIN_EQUIPMENT_LEVEL, maxEquipmentLevel, maxUnitLevel,
                                          currentUnitLevel);
}

}  // namespace zarn
