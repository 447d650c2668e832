#include "client/battle/profiler/ProfilerSettingsView.h"

#include "client/app/config/DeviceQuality.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/map/ClientMapInstance.h"
#include "platform/device/Application.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {

using Level = ClientGraphicsQualityLevel;

const TemplateClass<ProfilerSettingsView> kProfilerSettingsView;

constexpr float LOW_QUALITY_LEVEL_VALUE = 0, MEDIUM_QUALITY_LEVEL_VALUE = 1, HIGH_QUALITY_LEVEL_VALUE = 2;

float ConvertQualityLevelToScrollbarValue(Level qualityLevel) {
    if (qualityLevel == Level::Low) return LOW_QUALITY_LEVEL_VALUE;
    if (qualityLevel == Level::Medium) return MEDIUM_QUALITY_LEVEL_VALUE;
    if (qualityLevel == Level::High) return HIGH_QUALITY_LEVEL_VALUE;
    throw ArgumentOutOfRangeException(
        fmt::format("unhandled quality level (qualityLevel={})", static_cast<int>(qualityLevel)));
}

Level ConvertSliderValueToQualityLevel(float value) {
    if (value <= LOW_QUALITY_LEVEL_VALUE) return Level::Low;
    return value < HIGH_QUALITY_LEVEL_VALUE ? Level::Medium : Level::High;
}

}  // namespace

void ProfilerSettingsView::Initiate(std::shared_ptr<PersistentDeviceQualityRepository> deviceQuality) {
    m_deviceQuality = std::move(deviceQuality);
    m_deviceQuality->ResetToDefault();
    m_qualitySlider->SetValue(
        ConvertQualityLevelToScrollbarValue(m_deviceQuality->BattleGraphicsLevel.Value()));
    m_shadowsToggle->SetIsToggled(m_deviceQuality->Shadows.Value());
    UpdateSettingsView();
    m_handlers += m_qualitySlider->ValueChanged.Subscribe([this](float value) {
        m_deviceQuality->BattleGraphicsLevel.SetValue(ConvertSliderValueToQualityLevel(value));
        ApplySettings();
        UpdateSettingsView();
    });
    m_handlers += m_shadowsToggle->OnToggleChanged.Subscribe([this](UIToggle&, bool isOn) {
        m_deviceQuality->Shadows.SetValue(isOn);
        ApplySettings();
    });
    m_lockFpsToggle->SetIsToggled(true);
    m_handlers += m_lockFpsToggle->OnToggleChanged.Subscribe([this](UIToggle&, bool) { ApplyFrameRate(); });
}

// Unlike the others, this one is not stored.
void ProfilerSettingsView::ApplyFrameRate() const {
    constexpr int kUnlockedRate = 1000;
    Application::Current().TargetFrameRate =
        m_lockFpsToggle->IsToggled() ? m_deviceQuality->TargetFrameRate().Value() : kUnlockedRate;
}

void ProfilerSettingsView::ApplySettings() {
    BattleQualitySetter::SetQuality(*m_deviceQuality);
    ClientMapInstance::Instance->SetQualityMap(*m_deviceQuality);
    ApplyFrameRate();
}

void ProfilerSettingsView::UpdateSettingsView() {
    m_qualityValue->SetText(fmt::format("{}", m_deviceQuality->BattleGraphicsLevel.Value()));
}

}  // namespace zarn::view
