#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "platform/tasks/Clock.h"

namespace zarn {

/// What a routine waits for at a `co_yield`.
class RoutineWait {
 public:
    static RoutineWait NextFrame() { return RoutineWait(Kind::NextFrame); }
    static RoutineWait EndOfFrame() { return RoutineWait(Kind::EndOfFrame); }
    static RoutineWait For(Seconds time, FrameClock clock = FrameClock::Game);
    static RoutineWait Until(std::function<bool()> condition) {
        return RoutineWait(Kind::NextFrame, std::move(condition));
    }

 private:
    friend class RunningRoutine;
    enum class Kind { NextFrame, EndOfFrame };
    explicit RoutineWait(Kind kind, std::function<bool()> condition = nullptr)
        : m_kind(kind), m_condition(std::move(condition)) {}

    Kind m_kind;
    std::function<bool()> m_condition;
};

/// Steps spread over frames, which whoever started them can stop between any two:
///
///     Routine Blink() {
///         for (;;) {
///             Toggle();
///             co_yield RoutineWait::For(500ms);
///         }
///     }
///
/// Unlike a task it has no result and simply vanishes when it is stopped.
class Routine {
 public:
    struct promise_type {
        Routine get_return_object() {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(RoutineWait wait) {
            Wait = std::move(wait);
            return {};
        }
        void return_void() {}
        void unhandled_exception() { Failure = std::current_exception(); }

        RoutineWait Wait = RoutineWait::NextFrame();
        std::exception_ptr Failure;
    };

    Routine(Routine&& other) noexcept : m_steps(std::exchange(other.m_steps, nullptr)) {}
    ~Routine() {
        if (m_steps) m_steps.destroy();
    }

 private:
    friend class RunningRoutine;
    explicit Routine(std::coroutine_handle<promise_type> steps) : m_steps(steps) {}

    std::coroutine_handle<promise_type> m_steps;
};

/// The point of the frame at which routines go on.
enum class RoutineStep { Update, EndOfFrame };

/// A routine that its component runs.
class RunningRoutine {
 public:
    explicit RunningRoutine(Routine routine) : m_routine(std::move(routine)) {}

    bool IsOver() const { return m_stopped || m_routine.m_steps.done(); }
    void Stop() { m_stopped = true; }
    /// Goes on when what it waits for has come. A failure ends the routine and is thrown.
    void Step(RoutineStep step);
    void Resume();

 private:
    Routine m_routine;
    bool m_stopped = false;
};

using RoutineHandle = std::shared_ptr<RunningRoutine>;

}  // namespace zarn
