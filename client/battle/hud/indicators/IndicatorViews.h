#pragma once

#include "client/gui/elements/UIElement.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// One number of the player's economy, which blinks when there is too little of it.
class IndicatorView final : public View {
 public:
    /// Animated, it counts from what it shows to the new value. A plain value ends that.
    void UpdateValue(int newValue, bool isAnimated = false);
    /// "12/20", red at the maximum.
    void UpdateValueOf(int newValue, int maxValue) const;
    void UpdateTime(int seconds) const;

    void Blink() { m_blinkTime = 0; }
    bool IsBlinking() const { return m_blinkTime.has_value(); }

    void DataParts(DataFields& data);

 private:
    struct Count {
        int From, To;
        float Time = 0;
    };

    void OnUpdate() override;
    void OnDisabled() override;
    void ShowValue(int value);
    void GoOnBlinking(float delta);

    Part<TextLabel> m_indicator{this, "Value"};
    OptionalPart<SceneObject> m_indicatorVfx{this, "Gain"};
    float m_vfxPlaybackTime = 1, m_blinkLength = 0.3f;
    int m_blinkCount = 3;
    Color m_initialTextColor, m_blinkColor{1, 0, 0};

    int m_value = 0;
    std::optional<Count> m_count;
    std::optional<float> m_blinkTime;
};

}  // namespace zarn::view
