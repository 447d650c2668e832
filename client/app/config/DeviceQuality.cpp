#include "client/app/config/DeviceQuality.h"

#include <cmath>

#include "core/app/ApplicationUtils.h"
#include "core/text/StringUtils.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

constexpr std::string_view HIGH_QUALITY_PREFIX = "High/", MEDIUM_QUALITY_PREFIX = "Medium/";
constexpr int MIN_FRAMERATE_VALUE = 30, MIN_FRAMERATE_DELIMITER = 25;
constexpr int kHighestRefreshRate = 10'000;
constexpr int LOW_MEMORY_THRESHOLD_MB = 3073;
constexpr int kZoomMaxDesktop = 40, kZoomMaxPhone = 33, kZoomMin = 25;

const DeviceFacts& Device() { return Application::Current().Device; }

int DefaultPoolSize() {
    if (ApplicationUtils::IsEditorOrStandalone()) return 500;
    const int megabytes = Device().SystemMemorySize;
    return megabytes < 600 ? 0 : megabytes < 1100 ? 50 : megabytes < 2000 ? 100 : 200;
}

ClientGraphicsQualityLevel DefaultGraphicsLevel() {
    using enum ClientGraphicsQualityLevel;
    const int megabytes = Device().GraphicsMemorySize;
    return megabytes < 768 ? Low : megabytes < 1536 ? Medium : High;
}

int RefreshRate() {
    const float measured = std::nearbyint(Device().ScreenRefreshRate);
    const int rate = std::abs(measured) <= kHighestRefreshRate ? static_cast<int>(measured) : 0;
    if (rate >= MIN_FRAMERATE_VALUE) return rate;
    HVLogger::Warning(
        "PersistentDeviceQualityRepository.CollectDeviceAvailableFrameRates::Strange situation "
        "currentRefreshRateRatio < MIN_FRAMERATE_VALUE",
        {{"CurrentRefreshRateRatio", rate}, {"MinRefreshRateRatio", MIN_FRAMERATE_VALUE}});
    return MIN_FRAMERATE_VALUE;
}

std::vector<int> CollectDeviceAvailableFrameRates() {
    const int refreshRate = RefreshRate();
    std::vector<int> rates;
    for (int rate = MIN_FRAMERATE_DELIMITER; rate <= refreshRate; ++rate) {
        if (Rem(refreshRate, rate) == 0) rates.push_back(rate);
    }
    return rates;
}

}  // namespace

DeviceCanAffordShadowsBy DeviceQualityUtils::DeviceCanAffordShadows() {
    const bool can = ApplicationUtils::IsEditorOrStandalone() || ApplicationUtils::IsAndroid();
    return can ? DeviceCanAffordShadowsBy::DeviceModel : DeviceCanAffordShadowsBy::No;
}

bool DeviceQualityUtils::IsDeviceCanAffordShadows() {
    return DeviceCanAffordShadows() != DeviceCanAffordShadowsBy::No;
}

bool DeviceQualityUtils::IsMobileX86() {
    const std::string& processor = Device().ProcessorType;
    return ApplicationUtils::IsNativeAndroidOrIOS() &&
           (StringUtils::Contains(processor, "intel", true) || StringUtils::Contains(processor, "x86", true));
}

void PersistentDeviceQualityRepository::ResetToDefault() {
    m_availableFrameRates = CollectDeviceAvailableFrameRates();
    LoadBattleGraphicsLevel();

    GraphicsFormat = m_prefs->GetKey(PrefKeysI::GraphicsFormat, ClientDeviceGraphicsFormat::Default);
    GraphicsSize = m_prefs->GetKey(PrefKeysI::GraphicsSize, 1);
    DeviceCpuLevel = m_prefs->GetKey(PrefKeysI::DeviceCpuLevel, zarn::DeviceCpuLevel::Medium);
    DeviceMemoryLevel = m_prefs->GetKey(PrefKeysI::DeviceMemoryLevel, 0);
    PoolSize = m_prefs->GetKey(PrefKeysI::PoolSize, DefaultPoolSize());
    ZoomMax = m_prefs->GetKey(PrefKeysI::ZoomMax,
                              ApplicationUtils::IsEditorOrStandalone() ? kZoomMaxDesktop : kZoomMaxPhone);
    ZoomMin = m_prefs->GetKey(PrefKeysI::ZoomMin, kZoomMin);
    m_targetFrameRate = LoadTargetFrameRate();

    PushUpgrade = m_prefs->GetKey(PrefKeysB::PushUpgrade, true);
    PushLottery = m_prefs->GetKey(PrefKeysB::PushLottery, true);
    PushPromo = m_prefs->GetKey(PrefKeysB::PushPromo, true);
    PushRegular = m_prefs->GetKey(PrefKeysB::PushRegular, true);
    CameraRotation = m_prefs->GetKey(PrefKeysB::CameraRotation, false);
    HighTemplates = m_prefs->GetKey(PrefKeysB::HighTemplates, true);
    ResetToggles();
}

void PersistentDeviceQualityRepository::ResetToggles() {
    Shadows = m_prefs->GetKey(PrefKeysB::Shadows, DeviceQualityUtils::IsDeviceCanAffordShadows());
    Weather =
        m_prefs->GetKey(PrefKeysB::Weather, BattleGraphicsLevel.Value() > ClientGraphicsQualityLevel::Low);
    Clouds = m_prefs->GetKey(PrefKeysB::Clouds, false);
}

void PersistentDeviceQualityRepository::LoadBattleGraphicsLevel() {
    const GraphicPresetEnum preset = m_configuration->GraphicPreset;
    IsBattleGraphicsLevelSetFromConfig = preset != GraphicPresetEnum::None;
    BattleGraphicsLevel = QualitySettingsHelper::CalculateGraphicsQualityLevel(
        IsBattleGraphicsLevelSetFromConfig
            ? QualitySettingsHelper::ConvertGraphicPresetToClientGraphicsQualityLevel(preset)
            : m_prefs->GetKey(PrefKeysI::BattleGraphicsLevel, DefaultGraphicsLevel()));
}

int PersistentDeviceQualityRepository::LoadTargetFrameRate() {
    if (const int stored = m_prefs->GetKey(PrefKeysI::TargetFrameRate, 0); stored > 0) return stored;

    const bool wasLocked = m_prefs->GetKey(PrefKeysB::LockFps, false);  // the choice that older builds had
    const bool isSlow = wasLocked || Device().SystemMemorySize < LOW_MEMORY_THRESHOLD_MB;
    const int rate = isSlow ? m_availableFrameRates.front() : m_availableFrameRates.back();
    m_prefs->SetKey(PrefKeysI::TargetFrameRate, rate);
    if (wasLocked) m_prefs->DeleteKey(PrefKeysB::LockFps);
    return rate;
}

void PersistentDeviceQualityRepository::Save() {
    m_prefs->SetKey(PrefKeysI::BattleGraphicsLevel, BattleGraphicsLevel.Value());
    m_prefs->SetKey(PrefKeysI::GraphicsFormat, GraphicsFormat);
    m_prefs->SetKey(PrefKeysI::GraphicsSize, GraphicsSize);
    m_prefs->SetKey(PrefKeysI::DeviceCpuLevel, DeviceCpuLevel);
    m_prefs->SetKey(PrefKeysI::DeviceMemoryLevel, DeviceMemoryLevel);
    m_prefs->SetKey(PrefKeysI::PoolSize, PoolSize);
    m_prefs->SetKey(PrefKeysI::ZoomMax, ZoomMax);
    m_prefs->SetKey(PrefKeysI::ZoomMin, ZoomMin);
    m_prefs->SetKey(PrefKeysB::Shadows, Shadows.Value());
    m_prefs->SetKey(PrefKeysB::Weather, Weather.Value());
    m_prefs->SetKey(PrefKeysB::Clouds, Clouds.Value());
    m_prefs->SetKey(PrefKeysI::TargetFrameRate, m_targetFrameRate.Value());
    m_prefs->SetKey(PrefKeysB::PushUpgrade, PushUpgrade);
    m_prefs->SetKey(PrefKeysB::PushLottery, PushLottery);
    m_prefs->SetKey(PrefKeysB::PushPromo, PushPromo);
    m_prefs->SetKey(PrefKeysB::PushRegular, PushRegular);
    m_prefs->SetKey(PrefKeysB::CameraRotation, CameraRotation);
    m_prefs->SetKey(PrefKeysB::HighTemplates, HighTemplates);
    m_prefs->Save();
}

std::string PersistentDeviceQualityRepository::GetTemplateResourceName(std::string_view name) const {
    return fmt::format("{}{}", HighTemplates ? HIGH_QUALITY_PREFIX : MEDIUM_QUALITY_PREFIX, name);
}

int PersistentDeviceQualityRepository::MenuGraphicsLevelIndex() const {
    return QualitySettingsHelper::CalculateGraphicsQualityLevelIndex(
        QualitySettingsHelper::MENU_GRAPHICS_QUALITY_LEVEL_NAME);
}

}  // namespace zarn
