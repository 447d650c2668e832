/*
 * Holds the shared sums to worked numbers, chosen where rounding, cutting or the last bit could go
 * wrong.
 */
#include "shared/utils/CalcCommon.h"

#include <gtest/gtest.h>

namespace zarn {
namespace {

TEST(CalcCommonTest, ABonusIsRoundedToTheNearestAndAHalfToTheEvenNumber) {
    // 150 gives 1 and a rest of 50, and as 1 is odd it becomes 2; 250 gives an even 2 and stays.
    const std::pair<int, int> bonusOfOnePercent[] = {{150, 2},   {250, 2}, {350, 4}, {50, 0},
                                                     {-150, -2}, {149, 1}, {151, 2}};
    for (const auto& [amount, bonus] : bonusOfOnePercent)
        EXPECT_EQ(CalcCommon::calculateBonus(amount, 1), bonus) << amount;
}

TEST(CalcCommonTest, PricesAreCutDown) {
    // 85 * 999 is 84915, which is cut to 849.
    EXPECT_EQ(CalcCommon::calculateDiscountedPrice(999, 15), 849);
    EXPECT_EQ(CalcCommon::calculateBonusPrice(150, 10), 165);
}

TEST(CalcCommonTest, TheLastDayIsADayLikeAnyOther) {
    // Sets bits 0, 3 and 31.
    const int days = CalcCommon::setRewardTaken(CalcCommon::setRewardTaken(1, 3), 31);
    EXPECT_EQ(CalcCommon::countIntBits(days), 3);
    EXPECT_TRUE(CalcCommon::isRewardTaken(days, 31));
    EXPECT_TRUE(CalcCommon::isRewardTaken(days, 32));  // the days come round again
    EXPECT_FALSE(CalcCommon::isRewardTaken(days, 30));
}

}  // namespace
}  // namespace zarn
