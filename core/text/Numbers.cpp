#include "core/text/Numbers.h"

#include <fmt/format.h>

#include <cmath>

namespace zarn {

std::string FractionText(double value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    std::string text = fmt::format("{:.7f}", value);
    const std::size_t point = text.find('.');
    text.resize(std::max(text.find_last_not_of('0'), point + 1) + 1);
    return text == "-0.0" ? "0.0" : text;
}

}  // namespace zarn
