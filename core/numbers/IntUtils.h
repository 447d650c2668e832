#pragma once
#include <cstdint>
#include <string>

namespace zarn {

namespace IntUtils {

/// A value that does not fit gives 0 and an error in the log.
int CheckedLongToInt(std::int64_t value);
/// "XIV". Thousands from 4000 on stand in parentheses; 0 and less have no numeral.
std::string ArabicToRoman(int arabic);
/// "2-9", or "5" where both are the same.
std::string GetRangeString(int value1, int value2);

}  // namespace IntUtils

inline constexpr float BYTES_IN_MBS = 1'048'576;

/// Whole megabytes; above 32767 they wrap around.
constexpr std::int16_t FromBytesToMbs(std::int64_t bytes) {
    return static_cast<std::int16_t>(static_cast<std::int64_t>(static_cast<float>(bytes) / BYTES_IN_MBS));
}

}  // namespace zarn
