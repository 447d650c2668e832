#pragma once
#include <memory>

#include "platform/injection/Lifecycle.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {

/// What the player chose for this device.
class IPersistentDeviceQualityRepository {
 public:
    virtual ~IPersistentDeviceQualityRepository() = default;
    virtual IReadOnlyReactiveProperty<int>& TargetFrameRate() const = 0;  // frames a second
};

/// Has the frame loop aim at the frame rate that the player chose.
class FpsLockController : public IInitializable, public IDisposable {
 public:
    explicit FpsLockController(std::shared_ptr<IPersistentDeviceQualityRepository> deviceQuality)
        : m_deviceQuality(std::move(deviceQuality)) {}

    void Initialize() override;
    void Dispose() override { m_changes.Dispose(); }

 private:
    const std::shared_ptr<IPersistentDeviceQualityRepository> m_deviceQuality;
    Subscription m_changes;
};

}  // namespace zarn
