#pragma once
#include <chrono>

namespace zarn {

/// For tests: what has not come by then never will. It is enough for a machine that has ten times as much to
/// do as usual, and ends a test long before ctest ends its program.
inline constexpr std::chrono::seconds kTestPatience{240};

}  // namespace zarn
