#pragma once
#include <string>
#include <string_view>

namespace zarn {

/// A fraction with one to seven decimals, as parameters and JSON write it: 2.0, 0.5, 0.1234568.
std::string FractionText(double value);

/// Throws FormatException for a text that is no whole number, OverflowException for one that is too large.
int ParseInt(std::string_view text);

}  // namespace zarn
