#pragma once
#include "core/parameters/ParamsPairList.h"

namespace zarn {
class PersistentDeviceQualityRepository;
class PersistentDeviceSoundRepository;
}  // namespace zarn

namespace zarn::view {

class ComplexMessagePingAverageProfiler;

/// For the event BattleLoading: which battle has begun, and how long each step took.
ParamsPairList BattleLoadingReport();

/// For the event BattlePerformance, once the logic thread has ended.
ParamsPairList BattlePerformanceReport(const ComplexMessagePingAverageProfiler& ping,
                                       const PersistentDeviceQualityRepository& quality,
                                       const PersistentDeviceSoundRepository& sound);

}  // namespace zarn::view
