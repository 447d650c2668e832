#include "client/battle/hud/indicators/IndicatorViews.h"

#include "client/texts/TimeAndNumberTexts.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {
const TemplateClass<IndicatorView> kIndicatorView;
}

void IndicatorView::DataParts(DataFields& data) {
    data("VfxPlaybackTime", m_vfxPlaybackTime);
    data("TextColor", m_initialTextColor);
    data("BlinkColor", m_blinkColor);
    data("BlinkLength", m_blinkLength);
    data("BlinkCount", m_blinkCount);
}

void IndicatorView::UpdateValue(int newValue, bool isAnimated) {
    isAnimated = isAnimated && IsActiveAndEnabled();
    if (m_indicatorVfx) m_indicatorVfx->SetActive(isAnimated);
    m_count = isAnimated ? std::optional(Count{m_value, newValue}) : std::nullopt;
    if (!isAnimated) ShowValue(newValue);
}

void IndicatorView::UpdateValueOf(int newValue, int maxValue) const {
    m_indicator->SetText(newValue < maxValue ? fmt::format("{}/{}", newValue, maxValue)
                                             : fmt::format("<color=red>{}</color>/{}", newValue, maxValue));
}

void IndicatorView::UpdateTime(int seconds) const { m_indicator->SetText(GUIUtils::FormatTime(seconds)); }

void IndicatorView::ShowValue(int value) {
    m_value = value;
    m_indicator->SetText(std::to_string(value));
}

void IndicatorView::OnUpdate() {
    const float delta = FrameLoop::Current().Delta().count();
    if (m_blinkTime) GoOnBlinking(delta);
    if (!m_count) return;
    m_count->Time += delta;
    if (m_count->Time >= m_vfxPlaybackTime) return UpdateValue(m_count->To);
    ShowValue(static_cast<int>(
        std::lerp(float(m_count->From), float(m_count->To), m_count->Time / m_vfxPlaybackTime)));
}

void IndicatorView::GoOnBlinking(float delta) {
    const float blinks = (*m_blinkTime += delta) / m_blinkLength;
    if (blinks >= m_blinkCount) m_blinkTime.reset();
    const float strength = m_blinkTime ? 1 - std::abs(2 * std::fmod(blinks, 1.0f) - 1) : 0;
    m_indicator->Color = Mix(m_initialTextColor, m_blinkColor, strength);
}

void IndicatorView::OnDisabled() {
    if (m_count) UpdateValue(m_count->To);
    m_blinkTime.reset();
    if (m_indicator) m_indicator->Color = m_initialTextColor;
}

}  // namespace zarn::view
