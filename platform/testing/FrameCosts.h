/*
 * Collects one processor time per call of Measure and turns them into benchmark counters for the
 * mean, the median and the worst. Measure must have run at least once before Report, which divides
 * by the count and takes the last sorted time.
 */
#pragma once
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <functional>
#include <numeric>
#include <string>
#include <vector>

namespace zarn {

/// The processor time that this thread spends on one kind of work, frame by frame, in milliseconds.
class FrameCosts {
 public:
    void Measure(const std::function<void()>& work) {
        const double start = Now();
        work();
        m_times.push_back(Now() - start);
    }

    void Report(benchmark::State& state, const std::string& name) const {
        state.counters[name] = std::reduce(m_times.begin(), m_times.end()) / m_times.size();
        std::vector<double> sorted = m_times;
        std::ranges::sort(sorted);
        // With an even count this is the upper of the two middle times: 1, 2, 3, 9 give 3.
        state.counters[name + "_median"] = sorted[sorted.size() / 2];
        state.counters[name + "_worst"] = sorted.back();
    }

    const std::vector<double>& Times() const { return m_times; }

 private:
    static double Now() {
        timespec time;
        // This clock stands still while the thread sleeps or is blocked.
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
    }

    std::vector<double> m_times;
};

}  // namespace zarn
