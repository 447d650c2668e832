#include "shared/protocol/equipment/EquipmentUtils.h"

#include <gtest/gtest.h>

namespace zarn {
namespace {

TEST(EquipmentUtilsTest, TheAllowedLevelRisesInWholeHundredths) {
    struct Case {
        int Min, Max, MaxUnitLevel, UnitLevel, Expected;
    };
    for (const auto& [min, max, maxUnitLevel, unitLevel, expected] : std::initializer_list<Case>{
             {1, 10, 30, 1, 1},
             {1, 10, 30, 15, 5},
             {1, 10, 30, 30, 9},
             {1, 20, 11, 11, 20},
             {3, 12, 20, 20, 11},
             {5, 5, 10, 7, 5},
             {2, 8, 1, 3, 2},  // a wearer with one level only
         }) {
        EXPECT_EQ(EquipmentUtils::calculateAllowedEquipmentLevel(min, max, maxUnitLevel, unitLevel), expected)
            << min << " to " << max << " at " << unitLevel << " of " << maxUnitLevel;
    }
    EXPECT_EQ(EquipmentUtils::calculateAllowedEquipmentLevel(10, 30, 15), 5);
}

}  // namespace
}  // namespace zarn
