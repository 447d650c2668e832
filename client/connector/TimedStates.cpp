/*
 * Lets states act by the tick count: one reports once when its time is up or an event cuts it
 * short, the other runs an action repeatedly from a coroutine until its end token is cancelled.
 */
#include "client/connector/TimedStates.h"

#include "client/connector/ErrorConverters.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {

CSDelayer::CSDelayer(std::int64_t delayDuration, RequestFailedDelegate onCompleted)
    : m_endTime(TimeUtils::GetMilliTicks() + delayDuration), m_onCompleted(std::move(onCompleted)) {}

void CSDelayer::Update() {
    if (TimeUtils::GetMilliTicks() >= m_endTime) Report(ConnectorStateErrors::Success);
}

void CSDelayer::OnNetworkEvent(NetworkEventType eventType) {
    Report(ConnectorStateErrorsConverter::ConvertToSessionRestoreReason(eventType));
}

void CSDelayer::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Resume) Report(ConnectorStateErrors::ApplicationEventResume);
    if (appEvent == ApplicationEvent::Quit) Report(ConnectorStateErrors::ApplicationEventQuit);
}

void CSDelayer::Report(ConnectorStateErrors result) {
    // Closed before the callback, so the owner is told of a state that is already over.
    Close();
    m_onCompleted(result);
}

void CSAbstractPeriodicExecutor::OnStart() {
    TaskUtils::HVForgetWithCancelling(Cycle(EndToken()), shared_from_this());
}

Task<> CSAbstractPeriodicExecutor::Cycle(CancellationToken token) {
    for (std::int64_t nextTime = TimeUtils::GetMilliTicks() + GetInterval();; co_await NextFrame(token)) {
        if (TimeUtils::GetMilliTicks() < nextTime) continue;
        // Counted from the due time, not from now: with an interval of 100, a stall from 90 to 350
        // leaves 100, 200 and 300 due, which run on three successive frames.
        nextTime += GetInterval();
        Execute();
    }
}

}  // namespace zarn::net
