#pragma once
#include <cstdint>
#include <deque>

namespace zarn::view {

/// The clock of the views: where the present lies within the tick that is shown. Main thread only.
class BattleTimeUtils {
 public:
    // In milli ticks.
    static std::int64_t Time() { return s_now.Time; }
    static std::int64_t TimeAtStartTick() { return s_now.StartTickTime; }

    static int Tick() { return s_now.Tick; }
    /// The elapsed fraction of the tick. Its last tenth counts as 1, so that commands end within their tick.
    static float DeltaTime() { return s_now.DeltaTime; }
    static float TickTime() { return s_now.Tick + s_now.DeltaTime; }
    /// How far something is that lasts from one tick to another, later one; below 0 before, above 1
    /// afterwards.
    static float CalcDeltaTimeUnclamped(int startTick, int finishTick) {
        return (s_now.Tick - startTick + s_now.DeltaTime) / (finishTick - startTick);
    }
    /// As CalcDeltaTimeUnclamped, without the jump at the end of each tick, for what has to glide.
    static float CalcSmoothDeltaTimeUnclamped(int startTick, int finishTick) {
        return (s_now.Tick - startTick + s_now.SmoothDeltaTime) / (finishTick - startTick);
    }

    /// The logic manager calls it in every frame, and for every new tick.
    static void UpdateTime();
    static void UpdateTime(std::int64_t nowTime);
    static void Clear() { s_now = {}; }

 private:
    struct State {
        std::int64_t Time, StartTickTime;
        float DeltaTime, SmoothDeltaTime;
        int Tick;
        bool SuppressError;
    };
    static inline State s_now{};
};

/// How long the last ticks took, in milliseconds, for an indicator.
struct LogicTicksTime {
    static constexpr int LOGIC_TIME_QUEUE_SIZE = 10;

    std::deque<std::int64_t> LogicTimeQueue;
    std::int64_t AvgLogicTime = 0, MaxLogicTime = 0, MaxLogicTimeAll = 0;

    void Add(std::int64_t duration);
};

}  // namespace zarn::view
