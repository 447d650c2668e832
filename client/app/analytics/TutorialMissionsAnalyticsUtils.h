#pragma once
#include <optional>

#include "core/time/TimeUtils.h"

namespace zarn {

/// Remembers for the events of the battle tutorial which mission was launched and when its steps were passed.
class TutorialMissionsAnalyticsUtils {
 public:
    static inline int LastLaunchedMissionId = 0, LastLaunchedMissionOrder = 0;

    /// Without an order the previous one stays.
    static void SaveLastLaunchedMission(int missionId, std::optional<int> missionOrder = std::nullopt) {
        LastLaunchedMissionId = missionId;
        LastLaunchedMissionOrder = missionOrder.value_or(LastLaunchedMissionOrder);
    }

    static void SaveTutorialStep() {
        s_lastStep = TimeUtils::GetMilliTicks();
        if (!s_firstStep) s_firstStep = s_lastStep;
    }
    static void ResetTutorialSteps() { s_firstStep = s_lastStep = std::nullopt; }

    // In seconds; 0 before the first step.

    static int GetDurationFromPrevStep() { return SecondsSince(s_lastStep); }
    static int GetDurationFromFirstStep() { return SecondsSince(s_firstStep); }

 private:
    static int SecondsSince(std::optional<std::int64_t> step) {
        return step ? static_cast<int>((TimeUtils::GetMilliTicks() - *step) / 1000) : 0;
    }

    static inline std::optional<std::int64_t> s_firstStep, s_lastStep;  // milli ticks
};

}  // namespace zarn
