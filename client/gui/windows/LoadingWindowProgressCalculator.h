#pragma once
#include <optional>

#include "core/geometry/PointCalculators.h"
#include "platform/tasks/Clock.h"

namespace zarn {

/// Makes a smooth bar out of a loading status that jumps and stalls. The bar creeps by itself to a first mark
/// and then to a second one; once the status is past the first, it leads the rest of the way.
class LoadingWindowProgressCalculator {
 public:
    /// The marks are in percent. The creeping begins now.
    explicit LoadingWindowProgressCalculator(int smoothPercentA = 75, int smoothPercentB = 90,
                                             Seconds durationA = Seconds(30),
                                             Seconds durationB = Seconds(50));

    /// From 0 to 1.
    float Calculate(int percent);

 private:
    void Creep(int fromPercent, int toPercent, Seconds duration);
    float Elapsed() const;

    int m_smoothPercentA, m_smoothPercentB;
    Seconds m_durationB, m_start;
    int m_smoothPercent;  // the mark from which the status is counted
    int m_lastPercent;
    float m_lastProgress = 0;
    std::optional<ClampedFrictionLinearCalculator> m_progressCalculator;
};

}  // namespace zarn
