#include "client/gui/windows/LoadingWindowProgressCalculator.h"

#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

constexpr int kAll = 100;

}  // namespace

LoadingWindowProgressCalculator::LoadingWindowProgressCalculator(int smoothPercentA, int smoothPercentB,
                                                                 Seconds durationA, Seconds durationB)
    : m_smoothPercentA(smoothPercentA),
      m_smoothPercentB(smoothPercentB),
      m_durationB(durationB),
      m_start(RealTime()),
      m_smoothPercent(smoothPercentA),
      m_lastPercent(smoothPercentA) {
    if (smoothPercentA < 0) throw ArgumentOutOfRangeException("Negative value of smoothPercentA");
    if (smoothPercentB < smoothPercentA) throw ArgumentException("smoothPercentB < smoothPercentA");
    if (smoothPercentB > kAll) throw ArgumentOutOfRangeException("smoothPercentB > 100");
    Creep(0, smoothPercentA, durationA);
}

float LoadingWindowProgressCalculator::Elapsed() const {
    return static_cast<float>((RealTime() - m_start).count());
}

void LoadingWindowProgressCalculator::Creep(int fromPercent, int toPercent, Seconds duration) {
    constexpr float kNoWay = 0.001f;
    const auto length = static_cast<float>(duration.count());
    m_progressCalculator.emplace(static_cast<float>(fromPercent) / kAll, static_cast<float>(toPercent) / kAll,
                                 Elapsed(), length, length, 0, 1, kNoWay);
}

float LoadingWindowProgressCalculator::Calculate(int percent) {
    if (percent > m_smoothPercentA) {
        m_lastPercent = std::max(m_lastPercent, percent);
        if (percent >= kAll) return 1;
        const int rest = std::max(kAll - m_smoothPercent, 1);
        return Mix(m_lastProgress, 1.0f,
                   static_cast<float>(m_lastPercent - m_smoothPercent) / static_cast<float>(rest));
    }
    const Motion creep = m_progressCalculator->Calculate(Elapsed());
    if (creep.IsOver) {
        Creep(m_smoothPercent, m_smoothPercentB, m_durationB);
        m_smoothPercent = m_lastPercent = m_smoothPercentB;
    }
    return m_lastProgress = creep.Point;
}

}  // namespace zarn
