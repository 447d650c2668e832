/*
 * Writes fractions in a fixed, locale-independent form and reads whole numbers strictly, where the
 * entire text must be the number.
 */
#include "core/text/Numbers.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

#include "platform/values/Exception.h"

namespace zarn {

std::string FractionText(double value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    std::string text = fmt::format("{:.7f}", value);
    const std::size_t point = text.find('.');
    // Drops trailing zeros but keeps one digit behind the point: "2.0000000" becomes "2.0".
    text.resize(std::max(text.find_last_not_of('0'), point + 1) + 1);
    // A tiny negative such as -0.00000001 rounds to zero and would otherwise keep its sign.
    return text == "-0.0" ? "0.0" : text;
}

int ParseInt(std::string_view text) {
    int number = 0;
    const char* const last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), last, number);
    if (error == std::errc::result_out_of_range)
        throw OverflowException(fmt::format("{} is too large", text));
    // Stopping before the end means something follows the digits, as in "12a"; an empty text fails
    // through the error code.
    if (error != std::errc() || end != last) throw FormatException(fmt::format("'{}' is no number", text));
    return number;
}

}  // namespace zarn
