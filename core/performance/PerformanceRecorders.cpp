/*
 * Condenses samples in two stages. A momentum recorder keeps the latest 1024 samples in a ring and
 * works out average, minimum and maximum anew with each one. A continuous recorder refers to a
 * momentum recorder and appends these three results to its lists whenever its interval has passed;
 * the lists grow for as long as it is updated.
 */
#include "core/performance/PerformanceRecorders.h"

#include <algorithm>
#include <numeric>
#include <span>

#include "platform/tasks/FrameLoop.h"

namespace zarn {

void MomentumPerformanceRecorder::AddNext(int value) {
    m_currentValue = value;
    m_samples[m_indexSample] = value;
    m_indexSample = (m_indexSample + 1) % SAMPLES_CAPACITY;
    m_samplesCount = std::min(m_samplesCount + 1, SAMPLES_CAPACITY);

    // Until the ring is full, the slots behind the count still hold their initial zeros, which
    // would spoil minimum and average.
    const auto held = std::span(m_samples).first(m_samplesCount);
    // The sum has 64 bits, as 1024 samples above about two million would overflow an int. The
    // division drops the fraction: 25 and 30 give 27.
    m_averageValue =
        static_cast<int>(std::accumulate(held.begin(), held.end(), std::int64_t{0}) / m_samplesCount);
    const auto [min, max] = std::ranges::minmax(held);
    m_minValue = min;
    m_maxValue = max;
}

void ContinuousProfilerRecorder::Update() {
    m_accumTime += static_cast<float>(FrameLoop::Current().Delta(FrameClock::Unscaled).count());
    if (m_accumTime < m_updateInterval) return;
    // The excess is dropped: with an interval of 5, a note at 5.04 starts the next wait from 0 and
    // not from 0.04.
    m_accumTime = 0;
    Record();
}

void ContinuousProfilerRecorder::Record() {
    m_averageValues.push_back(m_momentumPerformanceRecorder.AverageValue());
    m_minValues.push_back(m_momentumPerformanceRecorder.MinValue());
    m_maxValues.push_back(m_momentumPerformanceRecorder.MaxValue());
}

std::string ContinuousProfilerRecorder::ListToString(const std::vector<int>& items) {
    if (items.empty()) return "0";
    std::string text;
    for (const int item : items)
        text += fmt::format("{}{}{}", text.empty() ? "" : ",", item, item < 10 ? "!" : "");
    return text;
}

int ContinuousProfilerRecorder::Mean(const std::vector<int>& values) {
    if (values.empty()) throw InvalidOperationException("Nothing has been recorded yet");
    const std::int64_t sum = std::accumulate(values.begin(), values.end(), std::int64_t{0});
    return static_cast<int>(sum / static_cast<std::int64_t>(values.size()));
}

void AccumulatedData::Update() {
    ContinuousFps.Update();
    ContinuousAllocatedRam.Update();
    ContinuousManagedRam.Update();
    ContinuousReservedRam.Update();
}

}  // namespace zarn
