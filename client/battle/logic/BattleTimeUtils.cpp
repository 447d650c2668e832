#include "client/battle/logic/BattleTimeUtils.h"

#include <numeric>

#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/logic/LogicCommandContext.h"
#include "client/battle/logic/LogicExecutor.h"
#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"

namespace zarn::view {
namespace {

constexpr float kLastFraction = 0.9f;

}  // namespace

void BattleTimeUtils::UpdateTime() { UpdateTime(TimeUtils::GetMilliTicks()); }

void BattleTimeUtils::UpdateTime(std::int64_t nowTime) {
    const GraphicsCurrents& shown = ClientBattleContext::Run.LogicCommandContext->Graphics();
    s_now.Time = nowTime;
    s_now.StartTickTime = shown.ExecutionTime;
    s_now.Tick = shown.Tick;

    const float elapsed = static_cast<float>(nowTime - shown.ExecutionTime);
    const float fraction = shown.IsFastExecution ? 1 : elapsed / LogicExecutor::ProcessLogicTimeout;
    if (fraction < 0 && !std::exchange(s_now.SuppressError, true)) {
        HVLogger::Error(fmt::format("BattleTimeUtils.UpdateTime()::deltaTime={} < 0 (nowTime={}, "
                                    "executionTime={}, currentTick={})",
                                    fraction, nowTime, shown.ExecutionTime, shown.Tick),
                        "BattleTimeUtils.UpdateTime()::deltaTime < 0");
    }
    s_now.SmoothDeltaTime = std::clamp(fraction, 0.f, 1.f);
    s_now.DeltaTime = fraction > kLastFraction ? 1 : s_now.SmoothDeltaTime;
}

void LogicTicksTime::Add(std::int64_t duration) {
    if (std::ssize(LogicTimeQueue) >= LOGIC_TIME_QUEUE_SIZE) LogicTimeQueue.pop_front();
    LogicTimeQueue.push_back(duration);
    AvgLogicTime = std::reduce(LogicTimeQueue.begin(), LogicTimeQueue.end()) / LOGIC_TIME_QUEUE_SIZE;
    MaxLogicTime = std::ranges::max(LogicTimeQueue);
    MaxLogicTimeAll = std::max(MaxLogicTimeAll, MaxLogicTime);
}

}  // namespace zarn::view
