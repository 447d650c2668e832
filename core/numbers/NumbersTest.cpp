/*
 * Checks the number helpers at the edges of their ranges: the last value that fits, the first that
 * does not, and a difference exactly as large as the tolerance. Log output is caught by a TestLog
 * that lives as long as the test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/numbers/FloatUtils.h"
#include "core/numbers/IntUtils.h"
#include "core/testing/TestLog.h"

namespace zarn {
namespace {

TEST(NumbersTest, AValueThatDoesNotFitIsLogged) {
    TestLog log;
    EXPECT_EQ(IntUtils::CheckedLongToInt(INT32_MIN), INT32_MIN);
    EXPECT_TRUE(log.Entries.empty());
    // 2147483648 is one more than the largest 32-bit int.
    EXPECT_EQ(IntUtils::CheckedLongToInt(INT64_C(2147483648)), 0);
    EXPECT_THAT(log.Entries, testing::ElementsAre("E Long to int overflow"));
}

TEST(NumbersTest, RomanNumerals) {
    const std::pair<int, const char*> cases[] = {
        {0, ""},     {4, "IV"},           {14, "XIV"},    {40, "XL"},      {90, "XC"},         {400, "CD"},
        {1000, "M"}, {3999, "MMMCMXCIX"}, {4000, "(IV)"}, {4001, "(IV)I"}, {1'000'000, "(M)"}, {-5, ""}};
    for (const auto& [arabic, roman] : cases) EXPECT_EQ(IntUtils::ArabicToRoman(arabic), roman);
}

TEST(NumbersTest, RangesAndSizes) {
    EXPECT_EQ(IntUtils::GetRangeString(9, 2), "2-9");
    EXPECT_EQ(IntUtils::GetRangeString(5, 5), "5");
    // One byte less than a megabyte; the fraction is dropped, not rounded, just as 1.5 megabytes
    // give 1 below.
    EXPECT_EQ(FromBytesToMbs(1'048'575), 0);
    EXPECT_EQ(FromBytesToMbs(1'572'864), 1);
    // 32768 megabytes are one more than 16 signed bits hold.
    EXPECT_EQ(FromBytesToMbs(INT64_C(32768) << 20), -32768);
}

TEST(NumbersTest, TheToleranceItselfIsEqualOnlyWhereItSaysSo) {
    EXPECT_FALSE(FloatUtils::IsFloatEqual(0, 1e-6f, FloatUtils::FLOAT_EPSILON_DEFAULT));
    EXPECT_TRUE(FloatExtensions::IsNearOrEqual(0, 1e-6f));
    EXPECT_TRUE(FloatExtensions::IsZero(1e-6f));
    // Comparisons with NAN are false, so it counts as zero under no tolerance.
    EXPECT_FALSE(FloatUtils::IsZeroFloat(NAN, 1));
}

}  // namespace
}  // namespace zarn
