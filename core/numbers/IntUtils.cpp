/*
 * Converts whole numbers to a narrower type, to Roman numerals and to range texts, without any
 * state of its own.
 */
#include "core/numbers/IntUtils.h"

#include <algorithm>
#include <utility>

#include "core/logging/HVLogger.h"

namespace zarn::IntUtils {

int CheckedLongToInt(std::int64_t value) {
    if (std::in_range<int>(value)) return static_cast<int>(value);
    HVLogger::Error(fmt::format("Long to int overflow (value={})", value), "Long to int overflow");
    return 0;
}

std::string ArabicToRoman(int arabic) {
    // The thousands go through the same method: 4001 gives "(" + "IV" + ")" + "I". From 4000000
    // on, the parentheses nest.
    if (arabic >= 4000) return "(" + ArabicToRoman(arabic / 1000) + ")" + ArabicToRoman(arabic % 1000);
    static constexpr std::pair<int, const char*> kNumerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string roman;
    // Values must fall from pair to pair, with 4 before 1, or 4 would become "IIII". For 14, X
    // leaves 4, then IV leaves 0.
    for (const auto& [value, numeral] : kNumerals) {
        for (; arabic >= value; arabic -= value) roman += numeral;
    }
    return roman;
}

std::string GetRangeString(int value1, int value2) {
    // The pair refers to the two parameters, so they must be variables that outlive it, not
    // temporaries.
    const auto [smaller, larger] = std::minmax(value1, value2);
    return smaller == larger ? std::to_string(smaller) : fmt::format("{}-{}", smaller, larger);
}

}  // namespace zarn::IntUtils
