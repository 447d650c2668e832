#pragma once
#include <atomic>
#include <set>

#include "client/connector/Connector.h"

namespace zarn {
class IClientEventsService;
struct TimeSyncAnswer;
}  // namespace zarn

namespace zarn::net {

using RequestIds = std::set<int>;
/// With the requests whose answers are still to come.
using TimeSynchronizerFailedDelegate = std::function<void(ConnectorStateErrors, const RequestIds&)>;

/// One measurement of how far the server's clock is from the client's. It gets its answers while the active
/// state dispatches messages.
class CSTimeSynchronizer : public CSAbstractBackground {
 public:
    /// Late answers to `timeSyncRequestIds`, which may be absent, are dropped and taken out of that set.
    CSTimeSynchronizer(std::shared_ptr<RequestIds> timeSyncRequestIds, bool isApplySynchronization,
                       std::shared_ptr<IClientEventsService> clientEventsService, Completed onCompleted,
                       TimeSynchronizerFailedDelegate onFailed);

    std::string StateToString() const override { return fmt::format("Wait [{}]", m_answerIndex); }

 private:
    struct TimeSyncInfo {
        int RequestId = 0;
        std::atomic<std::int64_t> SendRequestTimestamp = 0;  // written by the sender's thread
        bool IsAnswered = false;
        std::int64_t T = 0;         // the delay of one way
        std::int64_t DiffTime = 0;  // the client's time minus the server's
    };

    void OnStart() override;
    void OnEnd() override { m_listening = {}; }
    bool SendBatch();
    Task<> Watch(CancellationToken token);
    void OnAnswer(TimeSyncAnswer& answer);
    void TakeSample(const TimeSyncAnswer& answer);
    void Apply();
    void SetServerTime(int ping, std::int64_t diffTime, int utcOffset);
    void ToFailed(ConnectorStateErrors error);

    const std::shared_ptr<RequestIds> m_timeSyncRequestIds;
    const bool m_isApplySynchronization;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const Completed m_onCompleted;
    const TimeSynchronizerFailedDelegate m_onFailed;

    std::int64_t m_waitingPointTime = 0;
    std::vector<std::shared_ptr<TimeSyncInfo>> m_timeSyncInfos;
    std::size_t m_answerIndex = 0;
    int m_repeatCount = 0;
    Subscription m_listening;
};

/// Waits for one measurement.
class CSOnceOnlyTimeSynchronizer : public AbstractConnectorState {
 public:
    CSOnceOnlyTimeSynchronizer(bool isApplySynchronization,
                               std::shared_ptr<IClientEventsService> clientEventsService,
                               Completed onRequestCompleted, RequestFailedDelegate onRequestFailed);

    std::string StateToString() const override { return "Wait"; }

 private:
    void OnStart() override;
    void OnEnd() override { EndMeasurement(); }
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;
    void OnMeasurementFailed(ConnectorStateErrors error, const RequestIds&);
    void EndMeasurement();
    void CheckInternet();
    void ToCompleted();
    void ToFailed(ConnectorStateErrors error);

    const bool m_isApplySynchronization;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const Completed m_onRequestCompleted;
    const RequestFailedDelegate m_onRequestFailed;
    std::shared_ptr<CSTimeSynchronizer> m_timeSynchronizer;
};

/// Measures again and again, and soon after the application was paused or the device slept. It never fails.
class CSPeriodicTimeSynchronizer : public CSAbstractBackground {
 public:
    /// The first measurement is due after `updateFrequency` milliseconds.
    CSPeriodicTimeSynchronizer(bool isApplySynchronization, std::int64_t updateFrequency,
                               std::shared_ptr<IClientEventsService> clientEventsService);

    /// In place of the first one.
    void MeasureAtOnce() { m_needForcibly = true; }
    /// False while its owner dispatches no messages.
    void SetActive(bool active);

 private:
    void OnStart() override;
    void OnEnd() override;
    Task<> Cycle(CancellationToken token);
    Task<> Measure(CancellationToken token);
    void OnMeasurementFailed(ConnectorStateErrors, const RequestIds& outstanding);
    void OnAnswer(TimeSyncAnswer& answer);
    void OnNetworkApplicationEvent(ApplicationEvent appEvent);
    bool IsMeasuring() const { return m_timeSynchronizer && m_timeSynchronizer->IsRunning(); }

    const bool m_isApplySynchronization;
    const std::int64_t m_updateFrequency;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const std::shared_ptr<RequestIds> m_timeSyncRequestIds =
        std::make_shared<RequestIds>();  // of failed measurements
    std::shared_ptr<CSTimeSynchronizer> m_timeSynchronizer;
    std::int64_t m_nextTime = 0;
    bool m_isInactive = false, m_isPaused = false;
    bool m_wasInactivity = false, m_needForcibly = false, m_suppressExcessCountWarning = false;
    Subscription m_listening, m_applicationEvents;
};

/// Answers the server's pings.
class CSPingWaiter : public CSAbstractBackground {
 private:
    void OnStart() override;
    void OnEnd() override { m_listening = {}; }

    Subscription m_listening;
};

}  // namespace zarn::net
