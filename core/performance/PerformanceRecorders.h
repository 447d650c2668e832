#pragma once
#include <array>
#include <limits>
#include <string>
#include <vector>

namespace zarn {

/// What the latest samples of one figure come to.
class MomentumPerformanceRecorder {
 public:
    static constexpr int SAMPLES_CAPACITY = 1024;

    void AddNext(int value);

    int CurrentValue() const { return m_currentValue; }
    int AverageValue() const { return m_averageValue; }
    int MinValue() const { return m_minValue; }
    int MaxValue() const { return m_maxValue; }

 private:
    std::array<int, SAMPLES_CAPACITY> m_samples{};
    int m_samplesCount = 0, m_indexSample = 0;
    int m_currentValue = 0, m_averageValue = 0;
    int m_minValue = std::numeric_limits<int>::max(), m_maxValue = std::numeric_limits<int>::min();
};

/// Notes in intervals what a momentum recorder says. Times are unscaled.
class ContinuousProfilerRecorder {
 public:
    ContinuousProfilerRecorder(float updateInterval, const MomentumPerformanceRecorder& recorder)
        : m_momentumPerformanceRecorder(recorder), m_updateInterval(updateInterval) {}

    /// Called in every frame; the first one is noted at once.
    void Update();
    void Record();

    // "60,8!,59": small values are marked.

    std::string GetAverageValuesAsString() const { return ListToString(m_averageValues); }
    std::string GetMinValuesAsString() const { return ListToString(m_minValues); }
    std::string GetMaxValuesAsString() const { return ListToString(m_maxValues); }
    static std::string ListToString(const std::vector<int>& items);

    // The means of all that was noted. They throw InvalidOperationException while there is nothing.

    int AverageValue() const { return Mean(m_averageValues); }
    int MinValue() const { return Mean(m_minValues); }
    int MaxValue() const { return Mean(m_maxValues); }

 private:
    static int Mean(const std::vector<int>& values);

    const MomentumPerformanceRecorder& m_momentumPerformanceRecorder;
    std::vector<int> m_minValues, m_averageValues, m_maxValues;
    const float m_updateInterval;
    float m_accumTime = m_updateInterval;
};

/// All figures of the performance profiler. Memory is in megabytes.
class AccumulatedData {
 public:
    AccumulatedData(float fpsUpdateInterval, float ramUpdateInterval)
        : ContinuousFps(fpsUpdateInterval, MomentumFps),
          ContinuousAllocatedRam(ramUpdateInterval, MomentumAllocatedRam),
          ContinuousManagedRam(ramUpdateInterval, MomentumManagedRam),
          ContinuousReservedRam(ramUpdateInterval, MomentumReservedRam) {}
    AccumulatedData(const AccumulatedData&) = delete;

    MomentumPerformanceRecorder MomentumFps, MomentumAllocatedRam, MomentumManagedRam, MomentumReservedRam;
    ContinuousProfilerRecorder ContinuousFps, ContinuousAllocatedRam, ContinuousManagedRam,
        ContinuousReservedRam;

    void Update();
};

}  // namespace zarn
