#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <string>

#include "core/time/TimeUtils.h"

namespace zarn {

/// A stopwatch that sums up its periods, counts them and keeps the longest. Ticks are 100 nanoseconds.
class HVStopwatch {
 public:
    static constexpr std::int64_t TicksPerMillisec = TimeUtils::DATE_TIME_TICKS_PER_MILLISECOND;

    /// Does nothing while the stopwatch runs.
    void Start() {
        if (m_isRunning) return;
        m_isRunning = true;
        ++m_startCount;
        m_periodStart = TimeUtils::GetNanoTicks();
    }
    /// Gives the length of the period that ends; 0 when none runs.
    std::int64_t Stop() {
        if (!m_isRunning) return 0;
        const std::int64_t period = PeriodTicks();
        m_isRunning = false;
        m_endedTicks += period;
        m_maxPeriodTicks = std::max(m_maxPeriodTicks, period);
        return period;
    }
    void Reset() { *this = {}; }

    bool IsRunning() const { return m_isRunning; }
    std::int64_t TotalElapsedTicks() const { return m_endedTicks + PeriodTicks(); }
    std::int64_t ElapsedMillisec() const { return TotalElapsedTicks() / TicksPerMillisec; }
    int StartCount() const { return m_startCount; }
    std::int64_t MaxPeriodTicks() const { return m_maxPeriodTicks; }

    std::string ToString() const {
        const std::int64_t elapsed = TotalElapsedTicks();
        return fmt::format("{{elapsedMilliseconds={}, elapsedTicks={}, startCount={}, maxPeriodTicks={}}}",
                           elapsed / TicksPerMillisec, elapsed, m_startCount, m_maxPeriodTicks);
    }

 private:
    std::int64_t PeriodTicks() const { return m_isRunning ? TimeUtils::GetNanoTicks() - m_periodStart : 0; }

    std::int64_t m_periodStart = 0, m_endedTicks = 0, m_maxPeriodTicks = 0;
    int m_startCount = 0;
    bool m_isRunning = false;
};

}  // namespace zarn
