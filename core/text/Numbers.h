#pragma once
#include <string>

namespace zarn {

/// A fraction with one to seven decimals, as parameters and JSON write it: 2.0, 0.5, 0.1234568.
std::string FractionText(double value);

}  // namespace zarn
