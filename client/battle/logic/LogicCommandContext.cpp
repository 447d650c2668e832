#include "client/battle/logic/LogicCommandContext.h"

#include <algorithm>

#include "client/battle/logic/LogicCommands.h"
#include "core/logging/DebugUtils.h"

namespace zarn::view {

ClientBattleLogicCommandContext::ClientBattleLogicCommandContext(int currentTick) {
    for (LogicCommandsAtTick* side : {&m_logic, &m_graphics}) {
        side->Tick = currentTick == 0 ? -1 : currentTick;
        side->Commands = PopPooledCommandList();
    }
}

ClientBattleLogicCommandContext::~ClientBattleLogicCommandContext() = default;

LogicCurrents& ClientBattleLogicCommandContext::Logic() {
    DebugUtils::AssertLogicThread();
    return m_logic;
}

GraphicsCurrents& ClientBattleLogicCommandContext::Graphics() {
    DebugUtils::AssertMainThread();
    return m_graphics;
}

void ClientBattleLogicCommandContext::Push() {
    LogicCurrents& logic = Logic();
    const std::lock_guard lock(m_lockObject);
    m_commands.push_back({logic.Tick, logic.ExecutionTime,
                          std::exchange(logic.Commands, PopPooledCommandList()), logic.IsFastExecution});
}

bool ClientBattleLogicCommandContext::Pop(std::int64_t time) {
    GraphicsCurrents& graphics = Graphics();
    HVLogger::Assert(graphics.Commands->IsEmpty(), "The shown tick still has commands");
    const std::lock_guard lock(m_lockObject);
    if (m_commands.empty() || m_commands.front().ExecutionTime > time) return false;
    PushPooledCommandList(std::move(graphics.Commands));
    graphics = std::move(m_commands.front());
    m_commands.pop_front();
    return true;
}

bool ClientBattleLogicCommandContext::HasFastTicks() {
    const std::lock_guard lock(m_lockObject);
    return std::ranges::any_of(m_commands, &LogicCommandsAtTick::IsFastExecution);
}

std::unique_ptr<LogicCommandList> ClientBattleLogicCommandContext::PopPooledCommandList() {
    if (m_commandListPool.empty()) return std::make_unique<LogicCommandList>();
    std::unique_ptr<LogicCommandList> list = std::move(m_commandListPool.back());
    m_commandListPool.pop_back();
    return list;
}

void ClientBattleLogicCommandContext::PushPooledCommandList(std::unique_ptr<LogicCommandList> list) {
    if (m_commandListPool.size() < COMMAND_LIST_POOL_MAX_SIZE) m_commandListPool.push_back(std::move(list));
}

}  // namespace zarn::view
