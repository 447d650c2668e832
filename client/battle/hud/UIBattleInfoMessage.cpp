#include "client/battle/hud/UIBattleInfoMessage.h"

#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/layout/ManualLayout.h"
#include "client/layout/UIHelper.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleInfoMessage> kInfoMessage;
const TemplateClass<UIInfoTimer> kInfoTimer;

Color Pick(const std::vector<Color>& palette, int index) {
    if (index < 0 || index >= std::ssize(palette))
        throw HVException(
            fmt::format("Color number '{}' is not available. Possible range: 0..{}", index, palette.size()));
    return palette[index];
}

}  // namespace

void UIBattleInfoMessage::Initiate(std::string_view text, int positionY, int verticalAlignment) const {
    m_text->SetText(text);
    SetVerticalAlignmentAndPosition(positionY, verticalAlignment);
}

void UIBattleInfoMessage::SetVerticalAlignmentAndPosition(int positionY, int verticalAlignment) const {
    if (verticalAlignment >= 0 && verticalAlignment <= 2)
        UIHelper::Hang(RectOf(*this), {0.5f, 1 - verticalAlignment / 2.0f}, {0, positionY});
}

void UIBattleInfoMessage::Show() {
    if (!Object().IsActiveSelf()) CanvasGroupOf(*this).Alpha = 0;
    m_isWanted = true;
    m_timeLeft.reset();
    m_timeShown = Seconds(0);
    UIElement::Show();
}

void UIBattleInfoMessage::ShowAndSelfHide(StringId stringId, int durationTicks, int positionY,
                                          int verticalAlignment) {
    Initiate(Localized(stringId), positionY, verticalAlignment);
    Show();
    m_timeLeft = durationTicks < 1
                     ? HIDE_DELAY_IN_SECONDS
                     : std::chrono::milliseconds(TimeUtils::ConvertTicksToMilliSeconds(durationTicks));
}

void UIBattleInfoMessage::OnUpdate() {
    LayoutOf(Object())->Recalculate();
    const Seconds elapsed = FrameLoop::Current().Delta(FrameClock::Unscaled);
    if (m_shrinksAfter > Seconds(0)) Shrink(elapsed);
    const float step = elapsed / FADE_DURATION_IN_SECONDS;
    float& alpha = CanvasGroupOf(*this).Alpha;
    alpha = std::clamp(alpha + (m_isWanted ? step : -step), 0.0f, 1.0f);
    if (alpha == 1 && m_timeLeft && (*m_timeLeft -= FrameLoop::Current().Delta()) <= Seconds(0)) Hide();
    if (alpha == 0 && !m_isWanted) UIElement::Hide();
}

void UIBattleInfoMessage::Shrink(Seconds elapsed) {
    constexpr float kSmall = 0.75f;
    m_timeShown += elapsed;
    const float progress = std::clamp<float>((m_timeShown - m_shrinksAfter) / FADE_DURATION_IN_SECONDS, 0, 1);
    GetTransform().SetLocalScale(Vector3(1 + (kSmall - 1) * progress));
}

void UIBattleInfoMessage::DataParts(DataFields& data) { data("ShrinksAfter", m_shrinksAfter); }

void UIInfoTimer::StartShowing(int finishTick, std::string_view text, int timerColor, int labelColor) {
    Hide();
    m_timerText->Color = Pick(m_timerTweenColors, timerColor);
    m_label->Color = Pick(m_labelTweenColors, labelColor);
    m_label->SetText(text);
    m_label->Object().SetActive(!text.empty());
    m_finishTick = finishTick;
    Show();
    OnUpdate();
}

void UIInfoTimer::OnUpdate() {
    const int ticksLeft = m_finishTick - ClientBattleContext::CurrentTick();
    if (ticksLeft <= 0) return StopShowing();
    m_timerText->SetText(GUIUtils::FormatTime(TimeUtils::ConvertTicksToSeconds(ticksLeft)));
}

void UIInfoTimer::DataParts(DataFields& data) {
    data("TimerColors", m_timerTweenColors);
    data("LabelColors", m_labelTweenColors);
}

}  // namespace zarn::view
