#pragma once
#include <string>
#include <vector>

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/QualitySettingsHelper.h"
#include "client/app/config/Setting.h"
#include "core/app/FpsLockController.h"
#include "platform/injection/Container.h"

namespace zarn {

ENUM(ClientDeviceGraphicsFormat, Default, DXT, PVRTC, ATC, ETC1, ETC2, ASTC)
ENUM(DeviceCpuLevel, Fastest, Low, Medium, High, Uber)
ENUM(DeviceCanAffordShadowsBy, No, DeviceModel, GraphicsDeviceName)

namespace DeviceQualityUtils {

DeviceCanAffordShadowsBy DeviceCanAffordShadows();
bool IsDeviceCanAffordShadows();
bool IsMobileX86();

}  // namespace DeviceQualityUtils

/// How battles look on this device, and what else the player or the server has chosen for it.
class PersistentDeviceQualityRepository : public IPersistentDeviceQualityRepository {
    const std::shared_ptr<ClientConfiguration> m_configuration;
    const std::shared_ptr<ClientPrefs> m_prefs;

 public:
    using Interfaces = Types<IPersistentDeviceQualityRepository>;

    PersistentDeviceQualityRepository(std::shared_ptr<ClientConfiguration> configuration,
                                      std::shared_ptr<ClientPrefs> prefs)
        : m_configuration(std::move(configuration)), m_prefs(std::move(prefs)) {}

    /// What was never chosen gets the value that suits the device.
    void ResetToDefault();
    /// The same, only for what depends on the level of the graphics.
    void ResetToggles();

    Setting<ClientGraphicsQualityLevel> BattleGraphicsLevel{m_prefs, PrefKeysI::BattleGraphicsLevel,
                                                            ClientGraphicsQualityLevel::Low};
    bool IsBattleGraphicsLevelSetFromConfig = false;
    Setting<bool> Shadows{m_prefs, PrefKeysB::Shadows}, Weather{m_prefs, PrefKeysB::Weather},
        Clouds{m_prefs, PrefKeysB::Clouds}, HighTemplates{m_prefs, PrefKeysB::HighTemplates, true};

    Setting<ClientDeviceGraphicsFormat> GraphicsFormat{m_prefs, PrefKeysI::GraphicsFormat};
    Setting<int> GraphicsSize{m_prefs, PrefKeysI::GraphicsSize, 1};
    Setting<zarn::DeviceCpuLevel> DeviceCpuLevel{m_prefs, PrefKeysI::DeviceCpuLevel,
                                                 zarn::DeviceCpuLevel::Medium};
    Setting<int> DeviceMemoryLevel{m_prefs, PrefKeysI::DeviceMemoryLevel};
    Setting<int> PoolSize{m_prefs, PrefKeysI::PoolSize};

    Setting<int> ZoomMax{m_prefs, PrefKeysI::ZoomMax}, ZoomMin{m_prefs, PrefKeysI::ZoomMin, 25};
    Setting<bool> CameraRotation{m_prefs, PrefKeysB::CameraRotation};

    Setting<bool> PushUpgrade{m_prefs, PrefKeysB::PushUpgrade, true},
        PushLottery{m_prefs, PrefKeysB::PushLottery, true}, PushPromo{m_prefs, PrefKeysB::PushPromo, true},
        PushRegular{m_prefs, PrefKeysB::PushRegular, true};

    IReadOnlyReactiveProperty<int>& TargetFrameRate() const override { return m_targetFrameRate; }
    void SetTargetFrameRate(int framesPerSecond) { m_targetFrameRate = framesPerSecond; }
    /// Those that the screen can show evenly, ascending.
    const std::vector<int>& DeviceAvailableTargetFrameRates() const { return m_availableFrameRates; }

    /// Where the template of an object of the battle stands, in the detail that is chosen.
    std::string GetTemplateResourceName(std::string_view name) const;
    int MenuGraphicsLevelIndex() const;

 private:
    void LoadBattleGraphicsLevel();
    void LoadTargetFrameRate();

    Setting<int> m_targetFrameRate{m_prefs, PrefKeysI::TargetFrameRate};
    std::vector<int> m_availableFrameRates;
};

}  // namespace zarn
