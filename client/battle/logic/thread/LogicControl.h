#pragma once
#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>

#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/logic/reports/LogicProfilers.h"
#include "client/battle/logic/thread/AICommandLog.h"

namespace zarn::view {

/// What the executor and its thread have in common. The thread never polls: whoever has news wakes it.
struct LogicControl {
    /// What is asked of the thread.
    struct Orders {
        bool IsTerminated = true;
        bool IsThreadPaused = false;
        int WaitHandles = 0;

        // These count once.
        bool HadWaitHandle = false;
        std::optional<int> FastExecutionToTick;
        std::optional<std::int64_t> FreezeProfilerStart;
    };

    /// Any thread.
    template <std::invocable<Orders&> Change>
    void Order(Change change) {
        const std::lock_guard lock(m_lockTransmittedData);
        change(m_orders);
        m_hasNews = true;
        m_news.notify_one();
    }
    void Wake() {
        Order([](Orders&) {});
    }

    // The logic thread. Times are in milli ticks.
    Orders TakeOrders();
    /// These two end at once when there was news since the orders were taken.
    void WaitForNews();
    void WaitForNews(std::int64_t until);
    /// Only the order to end cuts it short.
    void Sleep(std::int64_t until);

    /// Held for a tick, or for a look from the main thread; a look goes first.
    std::mutex BattleLock;
    std::atomic<int> WaitingLooks = 0;

    std::atomic<bool> IsThreadWork = false, IsThreadPaused = false;
    std::atomic<bool> IsLogicPausedNew = false;
    std::atomic<std::int64_t> ServerStartTime = 0;
    std::atomic<int> DebugGraphicsTick = -1;
    std::atomic<int> CurrentTick = 0, MaxWorkingTick = -1;  // as the thread has last seen them

    std::mutex TicksTimeLock;
    LogicTicksTime TicksTime;

    // The thread's while it runs, and the main thread's before and afterwards.
    std::function<void(std::exception_ptr)> LogicExceptionHandler;
    std::function<void()> FastExecutionStartHandler, FastExecutionCompleteHandler;
    std::shared_ptr<AbstractAICommandLogReader> Reader = std::make_shared<AICommandLogReaderEmpty>();
    std::shared_ptr<AbstractAICommandLogWriter> Writer = std::make_shared<AICommandLogWriterEmpty>();
    LogicProfilers Profilers;

 private:
    std::mutex m_lockTransmittedData;
    std::condition_variable m_news;
    Orders m_orders;
    bool m_hasNews = false;
};

}  // namespace zarn::view
