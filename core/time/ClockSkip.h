#pragma once
#include <chrono>

namespace zarn::TimeUtils {

/// For tests of time limits: the milli ticks jump forward, as they do over a time in which no frame runs.
void Skip(std::chrono::milliseconds time);

}  // namespace zarn::TimeUtils
