#include "platform/scene/Routine.h"

#include "platform/tasks/FrameLoop.h"

namespace zarn {

RoutineWait RoutineWait::For(Seconds time, FrameClock clock) {
    const Seconds end = FrameLoop::Current().Now(clock) + time;
    return Until([end, clock] { return FrameLoop::Current().Now(clock) >= end; });
}

void RunningRoutine::Step(RoutineStep step) {
    if (IsOver()) return;
    const RoutineWait& wait = m_routine.m_steps.promise().Wait;
    if ((wait.m_kind == RoutineWait::Kind::EndOfFrame) != (step == RoutineStep::EndOfFrame)) return;
    if (!wait.m_condition || wait.m_condition()) Resume();
}

void RunningRoutine::Resume() {
    Routine::promise_type& promise = m_routine.m_steps.promise();
    promise.Wait = RoutineWait::NextFrame();
    m_routine.m_steps.resume();
    if (promise.Failure) std::rethrow_exception(promise.Failure);
}

}  // namespace zarn
