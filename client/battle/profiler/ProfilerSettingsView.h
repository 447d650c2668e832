#pragma once

#include "client/gui/elements/UIToggle.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class PersistentDeviceQualityRepository;
}

namespace zarn::view {

/// Switches the device's level of graphics and its shadows, at once and for good.
class ProfilerSettingsView final : public View {
 public:
    /// Throws ArgumentOutOfRangeException for a stored level that does not exist.
    void Initiate(std::shared_ptr<PersistentDeviceQualityRepository> deviceQuality);

 private:
    void ApplySettings();
    void ApplyFrameRate() const;
    void UpdateSettingsView();

    Part<Slider> m_qualitySlider{this, "Quality"};
    Part<TextLabel> m_qualityValue{this, "QualityValue"};
    Part<UIToggle> m_shadowsToggle{this, "Shadows"}, m_lockFpsToggle{this, "LockFps"};
    std::shared_ptr<PersistentDeviceQualityRepository> m_deviceQuality;
    NotCopied<CompositeDisposable> m_handlers;
};

}  // namespace zarn::view
