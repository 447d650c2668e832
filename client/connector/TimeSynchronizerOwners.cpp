// The states that have the server's clock measured, once or again and again.
#include "client/connector/CheckInternet.h"
#include "client/connector/TimeSynchronizer.h"
#include "core/app/NativeUtils.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;
using namespace std::chrono_literals;

// In milliseconds, as it is added to GetMilliTicks: after a failure the next measurement is due in
// a minute, whatever the update frequency.
constexpr std::int64_t kPauseAfterFailure = 60'000;
// Compared before the ids of a failed measurement are added, so the set can grow past it: 44 kept
// ids and 3 new ones make 47, and the next failure with answers outstanding empties the set.
constexpr std::size_t kMostOutstandingAnswers = 45;
// The date must gain more than this on the tick count between two passes of Cycle to count as
// sleep. Smaller corrections are passed over.
constexpr TimeSpan kShortestSleep = 1s;

/// It grows while the device sleeps: many a clock stands still then, and the date goes on.
TimeSpan LeadOfDate() { return DateTime::UtcNow() - TimeUtils::GetDateTimeUtc(); }

/// Shows in the log which of the device's clocks went on while it slept.
void LogClocks(ApplicationEvent appEvent) {
    using Clocks = std::array<std::int64_t, 3>;
    static std::optional<Clocks> last;
    const auto tickCount =
        std::chrono::floor<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch());
    const Clocks now{TimeUtils::GetMilliTicks(), static_cast<int>(tickCount.count()),
                     NativeTimeUtils::GetNativeMillisecTime()};
    // On the first call there is no earlier reading, so the current one takes its place and the
    // logged differences are 0.
    const Clocks before = std::exchange(last, now).value_or(now);
    HVLogger::InfoFmt(
        "CSPeriodicTimeSynchronizer.OnNetworkApplicationEvent::milliTicks={} ({}), tickCount={} ({}), "
        "nativeMilliTicks={} ({}), appEvent={}",
        now[0], now[0] - before[0], now[1], now[1] - before[1], now[2], now[2] - before[2], appEvent);
}

}  // namespace

CSOnceOnlyTimeSynchronizer::CSOnceOnlyTimeSynchronizer(
    bool isApplySynchronization, std::shared_ptr<IClientEventsService> clientEventsService,
    Completed onRequestCompleted, RequestFailedDelegate onRequestFailed)
    : m_isApplySynchronization(isApplySynchronization),
      m_clientEventsService(std::move(clientEventsService)),
      m_onRequestCompleted(std::move(onRequestCompleted)),
      m_onRequestFailed(std::move(onRequestFailed)) {}

// No set of request ids goes along, since this state ends with its one measurement and keeps no
// account of late answers.
void CSOnceOnlyTimeSynchronizer::OnStart() {
    m_timeSynchronizer =
        Add<CSTimeSynchronizer>(nullptr, m_isApplySynchronization, m_clientEventsService,
                                WhileRunning(&CSOnceOnlyTimeSynchronizer::ToCompleted),
                                WhileRunning(&CSOnceOnlyTimeSynchronizer::OnMeasurementFailed));
}

// Only TimeSyncAnswer is asked for here. The measurement gets its answers through this call and
// would wait in vain without it.
void CSOnceOnlyTimeSynchronizer::Update() {
    Network().ProcessingOneTypeReceivedMessages(TimeSyncAnswer::Record.Id);
}

// Internet troubles are looked into before anything is reported; other errors go to the owner
// unchanged.
void CSOnceOnlyTimeSynchronizer::OnMeasurementFailed(ConnectorStateErrors error, const RequestIds&) {
    if (error == InternetTroubles) return CheckInternet();
    ToFailed(error);
}

void CSOnceOnlyTimeSynchronizer::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::ConnectionError) return CheckInternet();
    ToFailed(eventType == NetworkEventType::SerializationError ? SerializationError : Failed);
}

// A pause asks for a disconnect but reports nothing by itself; the failure is reported on Resume.
void CSOnceOnlyTimeSynchronizer::OnApplicationEvent(ApplicationEvent appEvent) {
    switch (appEvent) {
        case ApplicationEvent::Pause:
            return NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
        case ApplicationEvent::Resume:
            return ToFailed(ApplicationEventResume);
        case ApplicationEvent::Quit:
            return NetworkConnector().SendMessageLogoutRequest(LogoutReason::Quit);
    }
}

void CSOnceOnlyTimeSynchronizer::CheckInternet() {
    EndMeasurement();  // or it would notice the same loss, and have a second check made
    // Both outcomes end in failure, but the reason differs: InternetRestored if the internet had
    // been away, ConnectionBroken if only the connection was lost.
    Add<CSCheckInternetAvailable>(WhileRunning([this](CheckInternetAvailableResult result) {
        ToFailed(WasAway(result) ? InternetRestored : ConnectionBroken);
    }));
}

void CSOnceOnlyTimeSynchronizer::EndMeasurement() {
    // The member is emptied before the call, so a second call, such as the one from OnEnd after
    // CheckInternet, finds nothing to close. The temporary pointer keeps the object alive until
    // the call returns.
    if (m_timeSynchronizer)
        NetworkConnector().ConnectorStateClose(*std::exchange(m_timeSynchronizer, nullptr));
}

void CSOnceOnlyTimeSynchronizer::ToCompleted() {
    // Closing comes first, so the state is already over when the owner's callback runs.
    Close();
    m_onRequestCompleted();
}

void CSOnceOnlyTimeSynchronizer::ToFailed(ConnectorStateErrors error) {
    LogFailure(error);
    Close();
    m_onRequestFailed(error);
}

CSPeriodicTimeSynchronizer::CSPeriodicTimeSynchronizer(
    bool isApplySynchronization, std::int64_t updateFrequency,
    std::shared_ptr<IClientEventsService> clientEventsService)
    : m_isApplySynchronization(isApplySynchronization),
      m_updateFrequency(updateFrequency),
      m_clientEventsService(std::move(clientEventsService)) {}

void CSPeriodicTimeSynchronizer::SetActive(bool active) {
    m_isInactive = !active;
    // This outlasts the return to activity, so that Cycle still waits a second before it measures.
    // The due time itself is not moved.
    if (m_isInactive) m_wasInactivity = true;
}

void CSPeriodicTimeSynchronizer::OnStart() {
    m_listening =
        Network().Dispatcher().Subscribe<TimeSyncAnswer>(WhileRunning(&CSPeriodicTimeSynchronizer::OnAnswer));
    m_applicationEvents = NetworkConnector().OnApplicationEvent.Subscribe(
        this, &CSPeriodicTimeSynchronizer::OnNetworkApplicationEvent);
    // The coroutine goes on using this object after each wait, so a shared pointer to it is handed
    // over with the task.
    TaskUtils::HVForgetWithCancelling(Cycle(EndToken()), shared_from_this());
}

void CSPeriodicTimeSynchronizer::OnEnd() {
    m_listening = {};
    m_applicationEvents = {};
    if (IsMeasuring()) NetworkConnector().ConnectorStateClose(*m_timeSynchronizer);
}

Task<> CSPeriodicTimeSynchronizer::Cycle(CancellationToken token) {
    m_nextTime = TimeUtils::GetMilliTicks() + m_updateFrequency;
    TimeSpan leadBefore = LeadOfDate();
    for (;;) {
        const TimeSpan lead = LeadOfDate();
        // If ticks stand still during 30 s of sleep, the lead grows by 30 s between two passes and
        // a measurement is forced. The old lead is replaced on each pass, so one jump counts once;
        // a date set back does not count.
        if (lead - std::exchange(leadBefore, lead) > kShortestSleep) m_wasInactivity = m_needForcibly = true;
        // The flags are not consumed here, so a forced measurement stays pending until the network
        // works and the owner is active again.
        if (Network().State() != NetworkState::Worked || m_isInactive || m_isPaused) {
            co_await Delay(1s, token);
            continue;
        }
        // Zero makes the measurement due at once. After a pause, one pass does this and waits out
        // the second for m_wasInactivity, and the next pass measures.
        if (std::exchange(m_needForcibly, false)) m_nextTime = 0;
        if (TimeUtils::GetMilliTicks() < m_nextTime) {
            // Short naps instead of one long wait let the loop notice MeasureAtOnce, a pause or a
            // sleep soon.
            co_await Delay(200ms, token);
        } else if (std::exchange(m_wasInactivity, false)) {
            co_await Delay(1s, token);  // messages that have piled up would spoil the measurement
        } else {
            co_await Measure(token);
        }
    }
}

Task<> CSPeriodicTimeSynchronizer::Measure(CancellationToken token) {
    // On success the next interval counts from the end of the measurement, not from its start. The
    // shared set lets the measurement recognize answers that belong to earlier, failed ones.
    m_timeSynchronizer = Add<CSTimeSynchronizer>(
        m_timeSyncRequestIds, m_isApplySynchronization, m_clientEventsService,
        WhileRunning([this] { m_nextTime = TimeUtils::GetMilliTicks() + m_updateFrequency; }),
        WhileRunning(&CSPeriodicTimeSynchronizer::OnMeasurementFailed));
    // The wait comes before the test, so even a measurement that ends at once takes up a second
    // here and cannot be repeated in a tight loop.
    do {
        co_await Delay(1s, token);
    } while (IsMeasuring());
    // Only the settling flag is dropped. A pause during the measurement leaves m_needForcibly set,
    // so another measurement follows.
    m_wasInactivity = false;
}

void CSPeriodicTimeSynchronizer::OnMeasurementFailed(ConnectorStateErrors, const RequestIds& outstanding) {
    m_nextTime = TimeUtils::GetMilliTicks() + kPauseAfterFailure;
    if (outstanding.empty() || m_suppressExcessCountWarning) return;
    if (m_timeSyncRequestIds->size() < kMostOutstandingAnswers) {
        return m_timeSyncRequestIds->insert(outstanding.begin(), outstanding.end());
    }
    // From here on late answers are neither recorded nor reported, so the error is logged once per
    // object.
    m_suppressExcessCountWarning = true;
    m_timeSyncRequestIds->clear();
    HVLogger::Error("Exceeding the number of unhandled messages TimeSyncAnswer");
}

// While a measurement runs, it deals with the answers itself. Otherwise an answer is expected only
// if its id was left over from a failed measurement, and the id is erased as it arrives.
void CSPeriodicTimeSynchronizer::OnAnswer(TimeSyncAnswer& answer) {
    if (m_suppressExcessCountWarning || IsMeasuring() || m_timeSyncRequestIds->erase(answer.RequestId) > 0)
        return;
    HVLogger::Error(fmt::format("Unhandled message TimeSyncAnswer (requestId={})", answer.RequestId),
                    "Unhandled message TimeSyncAnswer");
}

void CSPeriodicTimeSynchronizer::OnNetworkApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Resume) m_isPaused = false;
    // Resume clears only m_isPaused; the other two flags stay set to bring about the measurement
    // after the pause.
    if (appEvent == ApplicationEvent::Pause) m_isPaused = m_wasInactivity = m_needForcibly = true;
    LogClocks(appEvent);
}

void CSPingWaiter::OnStart() {
    // The reply is a new Ping that takes nothing over from the one received.
    m_listening =
        Network().Dispatcher().Subscribe<Ping>([this](Ping&) { Network().SendMessageAsync(New<Ping>()); });
}

}  // namespace zarn::net
