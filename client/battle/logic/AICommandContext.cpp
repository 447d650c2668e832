#include "client/battle/logic/AICommandContext.h"

#include "core/logging/DebugUtils.h"
#include "core/logging/HVLogger.h"

namespace zarn::view {

std::string LogicExecutionInterval::ToString() const {
    return fmt::format(
        "{{CreationTime={}, ClientIntervalExecutionTime={},Tick={}, LastTick={}, Commands.Count={}}}",
        CreationTime ? std::to_string(*CreationTime) : "", ClientIntervalExecutionTime, Tick, LastTick,
        Commands.empty() ? "null" : std::to_string(Commands.size()));
}

void GraphicsAICommandsCurrents::SetLogicExecutionInterval(view::LogicExecutionInterval interval,
                                                           int battleTicksInterval,
                                                           bool isNextLogicExecutionIntervalCanBeAbsent) {
    MaxWorkingTick = interval.LastTick;
    BattleTicksInterval = battleTicksInterval;
    LogicExecutionInterval = std::move(interval);
    IsNextLogicExecutionIntervalCanBeAbsent = isNextLogicExecutionIntervalCanBeAbsent;
    IsChanged = true;
}

ClientBattleAICommandContext::ClientBattleAICommandContext(int currentTick)
    : m_maxWorkingTick(currentTick == 0 ? -1 : currentTick) {
    m_logic.MaxWorkingTick = m_graphics.MaxWorkingTick = m_maxWorkingTick;
}

LogicAICommandsCurrents& ClientBattleAICommandContext::Logic() {
    DebugUtils::AssertLogicThread();
    return m_logic;
}

GraphicsAICommandsCurrents& ClientBattleAICommandContext::Graphics() {
    DebugUtils::AssertMainThread();
    return m_graphics;
}

bool ClientBattleAICommandContext::Push() {
    GraphicsAICommandsCurrents& graphics = Graphics();
    const std::lock_guard lock(m_lockObject);
    MoveToEnd(graphics.UntickedAICommands, m_untickedAICommands);
    if (!std::exchange(graphics.IsChanged, false)) return false;
    m_logicExecutionIntervals.push_back({std::move(graphics.LogicExecutionInterval),
                                         graphics.IsNextLogicExecutionIntervalCanBeAbsent,
                                         graphics.IntervalCount});
    m_maxWorkingTick = graphics.MaxWorkingTick;
    m_battleTicksInterval = graphics.BattleTicksInterval;
    return true;
}

bool ClientBattleAICommandContext::ColdPop() {
    LogicAICommandsCurrents& logic = Logic();
    const LogicExecutionInterval& last = logic.LogicExecutionInterval;
    HVLogger::AssertFmt(last.Commands.empty(), "SetLogicExecutionInterval::tick={0}, count={1}", last.Tick,
                        last.Commands.size());
    const std::lock_guard lock(m_lockObject);
    if (m_logicExecutionIntervals.empty()) return false;
    AICommandsData& oldest = m_logicExecutionIntervals.front();
    logic.MaxWorkingTick = m_maxWorkingTick;
    logic.BattleTicksInterval = m_battleTicksInterval;
    logic.IsNextLogicExecutionIntervalCanBeAbsent = oldest.IsNextLogicExecutionIntervalCanBeAbsent;
    logic.LogicExecutionInterval = std::move(oldest.LogicExecutionInterval);
    logic.IntervalCount = oldest.IntervalCount;
    logic.IsExecuted = false;
    m_logicExecutionIntervals.pop_front();
    return true;
}

void ClientBattleAICommandContext::WarmPop() {
    LogicAICommandsCurrents& logic = Logic();
    const std::lock_guard lock(m_lockObject);
    MoveToEnd(m_untickedAICommands, logic.UntickedAICommands);
    logic.IsExecuted = false;
}

void MoveToEnd(AICommands& source, AICommands& target) {
    std::ranges::move(source, std::back_inserter(target));
    source.clear();
}

}  // namespace zarn::view
