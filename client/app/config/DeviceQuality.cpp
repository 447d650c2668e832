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
constexpr int kDividesUsualRates = 6;  // 30, 60, 90, 120, 144, 240
constexpr int LOW_MEMORY_THRESHOLD_MB = 3073;
constexpr int kZoomMaxDesktop = 40, kZoomMaxPhone = 33;

int DefaultPoolSize() {
    if (ApplicationUtils::IsEditorOrStandalone()) return 500;
    const int megabytes = Application::Current().Device.SystemMemorySize;
    return megabytes < 600 ? 0 : megabytes < 1100 ? 50 : megabytes < 2000 ? 100 : 200;
}

ClientGraphicsQualityLevel DefaultGraphicsLevel() {
    using enum ClientGraphicsQualityLevel;
    const int megabytes = Application::Current().Device.GraphicsMemorySize;
    return megabytes < 768 ? Low : megabytes < 1536 ? Medium : High;
}

int RefreshRate() {
    const float measured = std::nearbyint(Application::Current().Device.ScreenRefreshRate);
    int rate = std::abs(measured) <= kHighestRefreshRate ? static_cast<int>(measured) : 0;
    // Drivers drop what is behind the point: 59.94 pictures a second are told as 59.
    if (Rem(rate + 1, kDividesUsualRates) == 0) ++rate;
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
    const std::string& processor = Application::Current().Device.ProcessorType;
    return ApplicationUtils::IsNativeAndroidOrIOS() &&
           (StringUtils::Contains(processor, "intel", true) || StringUtils::Contains(processor, "x86", true));
}

void PersistentDeviceQualityRepository::ResetToDefault() {
    m_availableFrameRates = CollectDeviceAvailableFrameRates();
    LoadBattleGraphicsLevel();
    LoadTargetFrameRate();
    PoolSize.Read(DefaultPoolSize());
    ZoomMax.Read(ApplicationUtils::IsEditorOrStandalone() ? kZoomMaxDesktop : kZoomMaxPhone);
    ResetToggles();
}

void PersistentDeviceQualityRepository::ResetToggles() {
    Shadows.Read(DeviceQualityUtils::IsDeviceCanAffordShadows());
    Weather.Read(BattleGraphicsLevel.Value() > ClientGraphicsQualityLevel::Low);
}

void PersistentDeviceQualityRepository::LoadBattleGraphicsLevel() {
    const GraphicPresetEnum preset = m_configuration->GraphicPreset;
    IsBattleGraphicsLevelSetFromConfig = preset != GraphicPresetEnum::None;
    BattleGraphicsLevel.Override(QualitySettingsHelper::CalculateGraphicsQualityLevel(
        IsBattleGraphicsLevelSetFromConfig
            ? QualitySettingsHelper::ConvertGraphicPresetToClientGraphicsQualityLevel(preset)
            : m_prefs->GetKey(PrefKeysI::BattleGraphicsLevel, DefaultGraphicsLevel())));
}

void PersistentDeviceQualityRepository::LoadTargetFrameRate() {
    m_targetFrameRate.Read(0);
    if (m_targetFrameRate.Value() > 0) return;

    const bool wasLocked = m_prefs->GetKey(PrefKeysB::LockFps, false);  // the choice that older builds had
    const bool isSlow = wasLocked || Application::Current().Device.SystemMemorySize < LOW_MEMORY_THRESHOLD_MB;
    m_targetFrameRate = isSlow ? m_availableFrameRates.front() : m_availableFrameRates.back();
    if (wasLocked) m_prefs->DeleteKey(PrefKeysB::LockFps);
}

std::string PersistentDeviceQualityRepository::GetTemplateResourceName(std::string_view name) const {
    return fmt::format("{}{}", HighTemplates.Value() ? HIGH_QUALITY_PREFIX : MEDIUM_QUALITY_PREFIX, name);
}

int PersistentDeviceQualityRepository::MenuGraphicsLevelIndex() const {
    return QualitySettingsHelper::CalculateGraphicsQualityLevelIndex(
        QualitySettingsHelper::MENU_GRAPHICS_QUALITY_LEVEL_NAME);
}

}  // namespace zarn
