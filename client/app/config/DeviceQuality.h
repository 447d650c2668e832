#pragma once
#include <string>
#include <vector>

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/config/QualitySettingsHelper.h"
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

/// How battles look on this device, and what else the player or the server has chosen for it. Changes are
/// kept by Save.
class PersistentDeviceQualityRepository : public IPersistentDeviceQualityRepository {
 public:
    using Interfaces = Types<IPersistentDeviceQualityRepository>;

    PersistentDeviceQualityRepository(std::shared_ptr<ClientConfiguration> configuration,
                                      std::shared_ptr<ClientPrefs> prefs)
        : m_configuration(std::move(configuration)), m_prefs(std::move(prefs)) {}

    /// Reads everything anew; what is not stored gets the value that suits the device.
    void ResetToDefault();
    /// Reads shadows, weather and clouds anew.
    void ResetToggles();
    void Save();

    ReactiveProperty<ClientGraphicsQualityLevel> BattleGraphicsLevel{ClientGraphicsQualityLevel::Low};
    bool IsBattleGraphicsLevelSetFromConfig = false;
    ReactiveProperty<bool> Shadows, Weather, Clouds;
    bool HighTemplates = true;

    ClientDeviceGraphicsFormat GraphicsFormat{};
    int GraphicsSize = 0;
    zarn::DeviceCpuLevel DeviceCpuLevel{};
    int DeviceMemoryLevel = 0;
    int PoolSize = 0;

    int ZoomMax = 0, ZoomMin = 0;
    bool CameraRotation = false;

    bool PushUpgrade = true, PushLottery = true, PushPromo = true, PushRegular = true;

    IReadOnlyReactiveProperty<int>& TargetFrameRate() const override { return m_targetFrameRate; }
    void SetTargetFrameRate(int framesPerSecond) { m_targetFrameRate = framesPerSecond; }
    /// Those that the screen can show evenly, ascending.
    const std::vector<int>& DeviceAvailableTargetFrameRates() const { return m_availableFrameRates; }

    /// Where the template of an object of the battle stands, in the detail that is chosen.
    std::string GetTemplateResourceName(std::string_view name) const;
    int MenuGraphicsLevelIndex() const;

 private:
    void LoadBattleGraphicsLevel();
    int LoadTargetFrameRate();

    const std::shared_ptr<ClientConfiguration> m_configuration;
    const std::shared_ptr<ClientPrefs> m_prefs;
    ReactiveProperty<int> m_targetFrameRate;
    std::vector<int> m_availableFrameRates;
};

}  // namespace zarn
