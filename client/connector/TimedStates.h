#pragma once
#include "client/connector/ConnectorState.h"
#include "platform/tasks/Task.h"

namespace zarn::net {

/// Waits for so many milliseconds from when it is made, and reports Success; or reports what came between.
class CSDelayer : public AbstractConnectorState {
 public:
    CSDelayer(std::int64_t delayDuration, RequestFailedDelegate onCompleted);
    std::string StateToString() const override { return "Wait"; }

 private:
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;
    void Report(ConnectorStateErrors result);

    const std::int64_t m_endTime;
    RequestFailedDelegate m_onCompleted;
};

/// Does something at a fixed interval. After a stall it catches up, once a frame.
class CSAbstractPeriodicExecutor : public CSAbstractBackground {
 protected:
    /// In milliseconds.
    virtual std::int64_t GetInterval() const = 0;
    virtual void Execute() = 0;
    void OnStart() override;

 private:
    Task<> Cycle(CancellationToken token);
};

}  // namespace zarn::net
