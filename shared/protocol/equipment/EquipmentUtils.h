#pragma once
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// How far a wearer lets its equipment be upgraded.
struct EquipmentUtils {
    static constexpr int UPGRADE_DIFFERENCE_FOR_COMMON_ITEM = 5;
    static constexpr int UPGRADE_DIFFERENCE_FOR_RARE_ITEM = 3;
    static constexpr int UPGRADE_DIFFERENCE_FOR_EPIC_ITEM = 0;
    static constexpr int UPGRADE_DIFFERENCE_FOR_OTHER_ITEMS = 0;
    static constexpr int MIN_EQUIPMENT_LEVEL = 1;
    static constexpr int MIN_UNIT_LEVEL = 1;

    static int getUpgradeDifferenceForRarity(RarityEnum rarity);

    /// The highest level for the equipment of a wearer of `currentUnitLevel`. It rises evenly from the
    /// lowest one, but in whole hundredths: the highest wearer can stay below `maxEquipmentLevel`.
    static int calculateAllowedEquipmentLevel(int minEquipmentLevel, int maxEquipmentLevel, int maxUnitLevel,
                                              int currentUnitLevel);
    static int calculateAllowedEquipmentLevel(int maxEquipmentLevel, int maxUnitLevel, int currentUnitLevel);
};

}  // namespace zarn
