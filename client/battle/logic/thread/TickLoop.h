#pragma once
#include <set>

#include "client/battle/logic/AICommandContext.h"
#include "client/battle/logic/thread/LogicControl.h"

namespace zarn::view {

class ClientBattleLogicCommandContext;

/// How the logic makes up for being late: three or five ticks in the time of one, or as many as it can.
ENUM(FastExecutionState, None, X3, X5, Fast)

/// What the logic thread does: it waits until a tick may run and is due, runs it, and hands its view commands
/// over. It goes one of two ways.
///
/// By intervals, in a battle among players and while a mission is played up to where it was left: it runs
/// only the ticks that the server has released, at the times that follow from the appointed start.
///
/// Freely, otherwise: it keeps its own time and executes the player's commands at the next tick.
///
/// Due times are kept in the server's time; all other times are milli ticks.
class TickLoop {
 public:
    TickLoop(LogicControl& control, Battle& battle, std::int64_t serverStartFirstTickTime);

    /// Until it is told to end. Throws when the battle cannot go on.
    void Run();

 private:
    int Tick() const;
    bool IsCatchingUp() const;
    bool IsIntervalMode() const;
    bool IsFast() const { return m_fastExecutionLogicToTick.has_value(); }
    std::int64_t TimeNextRun() const;
    void RebaseDueTime();

    // Each of these says whether the pass goes on; one that does not has waited.
    bool Follow(const LogicControl::Orders& orders);
    bool TakeInterval(std::int64_t nowTime);
    bool KeepOwnTime(std::int64_t nowTime);
    bool MayRun(std::int64_t nowTime, std::int64_t timeNextRun);

    void Pass();
    void DoCalculateLogicTime(std::int64_t startTime) const;
    void AdoptPause();
    void AdoptFastExecution(int target);
    void BeginInterval();
    void CheckLagServerCommands(std::int64_t nowTime);
    void WarnOfMissingInterval(std::int64_t nowTime) const;
    void Schedule(std::int64_t timeNextRun);
    void CheckBattleLag(std::int64_t clientTimeNextRun);
    void SetFastExecutionState(FastExecutionState state);

    // One tick: TickExecution.cpp
    void RunTick(std::int64_t nowTime, std::int64_t timeNextRun);
    void GatherCommands();
    void CollectLagInfo(std::int64_t timeNextRun);
    void ExecuteCommands();
    void Execute(AIComm& command);
    void Process();
    void SendChecks();
    void LookForAbsent();
    void SendLags();
    void AICommandInitAndSend(Ref<AIComm> command);

    LogicControl& m_control;
    Battle& m_battle;
    ClientBattleAICommandContext& m_intake;
    LogicAICommandsCurrents& m_aiCommandsCurrents;
    ClientBattleLogicCommandContext& m_output;
    AICommands m_aiCommands;  // of the tick that runs

    std::int64_t m_clientTimeNextRunInServerTimezone;
    /// Of the interval that runs, and of the next ones. See `LogicExecutionIntervalProfiler`.
    std::int64_t m_timeCorrection = 0, m_nextTimeCorrection = 0;
    std::int64_t m_startIntervalRun, m_startIterationRun;
    int m_lastExecutableTick;
    bool m_isFirstTickOfInterval = false;

    bool m_isHeld = false;
    bool m_isLogicPaused = false, m_isLogicWasResumed = false, m_isLogicWasResumedAtLeastOnce = false;
    FastExecutionState m_fastExecutionState{};
    std::optional<int> m_fastExecutionLogicToTick;
    std::set<int> m_absentSides;  // of whom the player has been told

    // Each trouble is logged once, until it is over.
    bool m_suppressWarningExpectCommandFromServer = false, m_suppressWarningDetaineesLogicProcess = false;
    bool m_suppressErrorLogicRanAhead = false;
};

}  // namespace zarn::view
