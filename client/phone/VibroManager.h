#pragma once
#include "client/app/config/DeviceSound.h"
#include "client/phone/Vibro.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

/// Gives `Vibro` the phone's vibrator, where there is one, and switches it as the player wants.
class VibroManager : public IInitializable, public IDisposable {
 public:
    explicit VibroManager(std::shared_ptr<PersistentDeviceSoundRepository> settings)
        : m_settings(std::move(settings)) {}

    void Initialize() override;
    void Dispose() override;

 private:
    const std::shared_ptr<PersistentDeviceSoundRepository> m_settings;
    Subscription m_setting;
};

}  // namespace zarn
