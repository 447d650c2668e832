#pragma once
#include "platform/reactive/ReactiveProperty.h"
#include "platform/values/Enum.h"

namespace zarn::net {

ENUM(MonitorConnectionStatus, Connected, Verifying, Disconnected)

/// Whether the device reaches the internet at all, as far as the last check knows.
class IConnectionMonitorService {
 public:
    virtual ~IConnectionMonitorService() = default;
    virtual IReadOnlyReactiveProperty<MonitorConnectionStatus>& IsInternetAvailable() const = 0;
};

}  // namespace zarn::net
