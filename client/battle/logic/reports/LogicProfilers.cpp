#include "client/battle/logic/reports/LogicProfilers.h"

#include <cmath>

#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/logic/ParamNames.h"
#include "client/connector/ParamNames.h"
#include "core/numbers/IntUtils.h"

namespace zarn::view {
namespace {

constexpr std::size_t kIntervalsOfReport = 10;
/// What a line may take before the client runs earlier to make up for it.
constexpr int kUsualLatency = 40;
/// Of ten intervals that may be late.
constexpr std::size_t kLateIntervals = 2;
/// By how much more an interval is delayed than the next one when both come together.
constexpr int kHeldUp = 400;
/// What the main thread may take to hand over an interval that has arrived.
constexpr int kHandover = 40;
constexpr int kLongestWait = 1000;
/// An interval should be there that long before it is due.
constexpr int kUsualLead = 300;

// Where lateness begins to count.
constexpr int kLongestDelay = 50, kFrozenTick = 900;  // milliseconds
constexpr int kFrozenAverage = 70;                    // tens of them
constexpr int kFrozenCommand = 26;                    // ticks

/// From the shortest to the longest. Intervals that came together with the next one were held up by a line
/// that stood still, or while the battle was loaded again: that says nothing about those to come.
std::vector<int> SortedUsualDelays(const std::vector<int>& delays) {
    std::vector<int> usual;
    for (std::size_t i = 0; i < delays.size(); ++i) {
        if (i + 1 == delays.size() || delays[i] - delays[i + 1] < kHeldUp) usual.push_back(delays[i]);
    }
    std::ranges::sort(usual);
    return usual;
}

/// Halves go to the even neighbour.
int RoundedAverage(int sum, int count) { return static_cast<int>(std::nearbyint(double(sum) / count)); }

}  // namespace

void FreezeList::Add(std::string_view moment, int value) {
    m_text +=
        fmt::format("{}{}:{}{}", m_count++ == 0 ? "" : ",", moment, value, value >= m_marked ? "!" : "");
    m_sum += value;
}

void LogicExecutionIntervalProfiler::AddLegacyLag(int tick, std::int64_t timeNextRun, Meta meta) {
    if (meta) Add(m_samples.Lags, tick, timeNextRun - meta->EndReceivingTimestamp);
}

void LogicExecutionIntervalProfiler::AddLatency(int currentTick, std::int64_t creationTime, Meta meta) {
    if (meta) Add(m_samples.Latencies, currentTick, meta->EndReceivingTimestamp - creationTime);
}

void LogicExecutionIntervalProfiler::AddOutrun(int tick, std::int64_t timeNextRun, Meta meta) {
    if (meta) Add(m_samples.Outruns, tick, timeNextRun - meta->EndReceivingTimestamp);
}

void LogicExecutionIntervalProfiler::Add(std::vector<int>& samples, int tick, std::int64_t value) {
    if (!m_enable) return;
    if (m_samples.FirstTick == -1) m_samples.FirstTick = tick;
    samples.push_back(IntUtils::CheckedLongToInt(value));
}

std::optional<ExecutionLagsInfo> LogicExecutionIntervalProfiler::TyrGetLags() const {
    if (m_samples.Outruns.size() < kIntervalsOfReport) return {};
    ExecutionLagsInfo info = m_samples;
    info.NextTimeCorrection = CalculateNextTimeCorrection();
    return info;
}

int LogicExecutionIntervalProfiler::CalculateNextTimeCorrection() const {
    const std::vector<int> latencies = SortedUsualDelays(m_samples.Latencies);
    if (latencies.size() < 2) return 0;
    const int wanted = std::min(0, kUsualLatency - latencies[1]);
    std::vector<int> delays;
    std::ranges::transform(m_samples.Lags, std::back_inserter(delays), std::negate());
    delays = SortedUsualDelays(delays);
    if (delays.empty()) return wanted;
    const int late = delays[delays.size() - std::min(delays.size(), kLateIntervals + 1)];
    return std::max(wanted, std::min(late + kHandover, kLongestWait));
}

void LogicFreezeProfiler::NextTick(int tick, std::int64_t nowTime) {
    const std::int64_t before = std::exchange(m_timePrevRun, nowTime).value_or(nowTime);
    const int freeze =
        IntUtils::CheckedLongToInt(nowTime - before - LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT);
    if (freeze <= kLongestDelay) return;
    Freezes.Add(tick, freeze);
    if (freeze <= FreezeTimeMax) return;
    FreezeTimeMax = freeze;
    FreezeTimeMaxTick = tick;
}

void LogicTickExecutionDurationProfiler::NextTick(int tick, std::int64_t nowTime) {
    if (m_isStopped) return;
    if (tick <= m_lastTick) {
        return HVLogger::Error("LogicTickExecutionDurationProfiler::tick <= m_lastTick",
                               {{CEParamNameI::CurrentTick, tick}, {CEParamNameI::LastTick, m_lastTick}});
    }
    const int difference = IntUtils::CheckedLongToInt(nowTime - std::exchange(m_timePreLastTick, nowTime));
    const int duration = difference / 10;
    m_tickExecutionDurationSum += duration;
    m_tickExecutionDurationSumInterval += duration;
    m_lastTick = tick;
    TickExecutionDurationMin = std::min(TickExecutionDurationMin, duration);
    if (duration > TickExecutionDurationMax) {
        TickExecutionDurationMax = duration;
        TickExecutionDurationMaxTick = tick;
    }
    if (difference >= kFrozenTick) TickFreezes.Add(tick, duration);
    if (tick % TICKS_INTERVAL == 0) CloseInterval();
}

void LogicTickExecutionDurationProfiler::Stop() {
    if (!std::exchange(m_isStopped, true)) CloseInterval();
}

void LogicTickExecutionDurationProfiler::CloseInterval() {
    const int before = std::exchange(m_firstTickInterval, m_lastTick);
    if (m_lastTick <= before) return;
    const int average =
        RoundedAverage(std::exchange(m_tickExecutionDurationSumInterval, 0), m_lastTick - before);
    if (average >= kFrozenAverage) IntervalFreezes.Add(fmt::format("{}-{}", before + 1, m_lastTick), average);
}

int LogicTickExecutionDurationProfiler::TickExecutionDurationAvg() const {
    return m_lastTick == 0 ? 0 : RoundedAverage(m_tickExecutionDurationSum, m_lastTick);
}

void AICommandExecutionProfiler::NextCommand(int tick, int graphicsTick) {
    if (graphicsTick == -1) return;
    const int freezeTicks = tick - graphicsTick;
    m_sum += freezeTicks;
    ++m_count;
    if (freezeTicks > FreezeTicksMax) {
        FreezeTicksMax = freezeTicks;
        FreezeTicksMaxTick = tick;
    }
    if (freezeTicks >= kFrozenCommand) Freezes.Add(tick, freezeTicks);
}

void ComplexMessagePingAverageProfiler::Add(std::int64_t clientTimeDue, const MessageMeta& meta) {
    const std::int64_t ping = meta.EndReceivingTimestamp - clientTimeDue + kUsualLead;
    if (ping < 1) return;
    ++m_count;
    if (std::in_range<int>(m_sum + ping)) {
        m_sum += static_cast<int>(ping);
    } else {
        const std::string problem = "Overflow when increase complexMessagePingSum";
        HVLogger::Error(fmt::format("{} (pingSum={}, ping={})", problem, m_sum, ping), problem);
    }
}

}  // namespace zarn::view
