#pragma once
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

namespace zarn::view {

class LogicCommandList;

struct LogicCommandsAtTick {
    int Tick = -1;                   // the battle's after the step; -1 before the first
    std::int64_t ExecutionTime = 0;  // when it was due, in milli ticks
    std::unique_ptr<LogicCommandList> Commands;
    bool IsFastExecution = false;  // the logic is catching up: effects and sounds are left out
};
using LogicCurrents = LogicCommandsAtTick;
using GraphicsCurrents = LogicCommandsAtTick;

/// Carries the view commands from the logic thread to the main thread, a list for each tick. None is dropped,
/// however far the views are behind.
class ClientBattleLogicCommandContext {
 public:
    static constexpr std::size_t COMMAND_LIST_POOL_MAX_SIZE = 8;

    explicit ClientBattleLogicCommandContext(int currentTick);
    ~ClientBattleLogicCommandContext();

    // Each side belongs to its thread, and throws on any other.

    /// The tick that is being computed.
    LogicCurrents& Logic();
    /// The tick that is shown.
    GraphicsCurrents& Graphics();

    /// Hands the logic's list over and gives it an empty one.
    void Push();
    /// Makes the oldest waiting tick the shown one, if it is due by then.
    bool Pop(std::int64_t time);
    /// Whether any waiting tick is one that the logic has caught up with.
    bool HasFastTicks();

 private:
    std::unique_ptr<LogicCommandList> PopPooledCommandList();
    void PushPooledCommandList(std::unique_ptr<LogicCommandList> list);

    LogicCurrents m_logic;
    GraphicsCurrents m_graphics;

    std::mutex m_lockObject;
    std::deque<LogicCommandsAtTick> m_commands;
    std::vector<std::unique_ptr<LogicCommandList>> m_commandListPool;
};

}  // namespace zarn::view
