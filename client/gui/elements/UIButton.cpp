/*
 * Turns pointer events into single and long presses, with colours, sounds, vibration and hints to
 * go with them. A finger going down claims the button and starts a timed routine; its release over
 * the button becomes a single press unless that routine has already made it a long one. Both kinds
 * may show a hint and play feedback before their event is raised, at once or after a delay.
 * Changing whether the button is interactive drops a press under way. UIButtonLongPress tells the
 * two presses apart in the same way, without the rest.
 */
#include "client/gui/elements/UIButton.h"

#include "client/gui/elements/AnimationHelpers.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/animation/Animation.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

constexpr Seconds kAtOnce{0};

const TemplateClass<UIButton> kUIButton;
const TemplateClass<UIButtonLongPress> kUIButtonLongPress;

// Null for a part that is not set as well as for one without the component, so callers need a
// single test.
template <class T>
T* ComponentOf(const Part<SceneObject>& part) {
    return part ? part->GetComponent<T>() : nullptr;
}

/// As the player's finger feels it, whatever the speed of a replay.
RoutineWait LongPress() { return RoutineWait::For(UIConstants::LONG_PRESS, FrameClock::Unscaled); }

// Without colours of its own in the look, a label keeps the one it has.
void Recolor(TextLabel* label, const std::optional<GradientSettings>& colors, bool isLocked) {
    if (label && colors) label->Color = isLocked ? colors->LockColor : colors->OriginalColor;
}

}  // namespace

void GradientSettings::DataParts(DataFields& data) {
    data("OriginalColor", OriginalColor);
    data("LockColor", LockColor);
}

void ButtonLook::DataParts(DataFields& data) {
    data("OriginalColor", OriginalColor);
    data("OverlayColor", OverlayColor);
    data("LockColor", LockColor);
    data("OverlayOnColor", OverlayOnColor);
    data("OverlayOffColor", OverlayOffColor);
    data("LockOnColor", LockOnColor);
    data("LockOffColor", LockOffColor);
    data("FadeLength", FadeLength);
    data("LockedSprite", LockedSprite);
    data("LockButtonText", LockButtonText);
    data("LockButtonAdditionalText", LockButtonAdditionalText);
    data("PressAnimationClip", PressAnimationClip);
    data("NeedRewindOnDisable", NeedRewindOnDisable);
}

ButtonFeedback::ButtonFeedback()
    : DownPressSound(SoundEventType::UICoreButtonGeneralDown),
      UpPressSound(SoundEventType::UICoreButtonGeneralUp),
      PositivePressSound(SoundEventType::UIButtonPositivePress),
      NegativePressSound(SoundEventType::UIButtonNegativePress) {}

void ButtonFeedback::DataParts(DataFields& data) {
    data("FeedbackEnable", FeedbackEnable);
    data("NativeEventsEnable", NativeEventsEnable);
    data("LogicEventsEnable", LogicEventsEnable);
    data("DownPressSound", DownPressSound);
    data("UpPressSound", UpPressSound);
    data("PositivePressSound", PositivePressSound);
    data("NegativePressSound", NegativePressSound);
    data("PositivePressVibro", PositivePressVibro);
    data("NegativePressVibro", NegativePressVibro);
}

void UIButton::DataParts(DataFields& data) {
    // Look and Feedback read their fields from the same data as the button, so no name may occur
    // twice among the three.
    Look.DataParts(data);
    Feedback.DataParts(data);
    data("Interactive", m_interactive);
    data("InvokeNotInteractive", InvokeNotInteractive);
    data("LongPressEnable", LongPressEnable);
    data("SinglePressInvokeDelay", SinglePressInvokeDelay);
    data("LongPressInvokeDelay", LongPressInvokeDelay);
    data("HintEnable", HintEnable);
    data("ShowHintIfInteractive", ShowHintIfInteractive);
    data("HintShowOnLongPress", HintShowOnLongPress);
    data("HintStringId", HintStringId);
    data("UseRichHint", UseRichHint);
}

TextLabel* UIButton::Caption() const { return ComponentOf<TextLabel>(m_text); }

Graphic* UIButton::Target() const { return Object().GetComponent<Graphic>(); }

void UIButton::SetInteractive(bool interactive) {
    // Setting the value it already has does nothing, so a press under way goes on.
    if (std::exchange(m_interactive, interactive) != interactive) ResetSettings();
}

void UIButton::ResetSettings() {
    m_pointerId.reset();
    // With this cleared, the release of a finger that is still down ends early in OnPointerUp and
    // makes no press.
    m_isPointerOverlap = false;
    StopRoutine(m_longPress);
    if (Graphic* target = Target()) target->CrossFade(Look.OriginalColor, kAtOnce);
    SetOverlay(false, kAtOnce);
    // Comes last because a button without overlay and lock parts shows everything on its one
    // graphic, where the lock colour has to win.
    SetLock(!m_interactive);
}

void UIButton::OnDisabled() {
    // Drops a long press being timed, and also events still waiting out their delay.
    StopAllRoutines();
    auto* animation = Object().GetComponent<Animation>();
    // The 1 stands for the end of the clip, so a button hidden in the middle of its animation
    // comes back in the final pose.
    if (animation && Look.NeedRewindOnDisable)
        HVAnimationExtensions::Rewind(*animation, Look.PressAnimationClip, 1);
}

void UIButton::OnPointerDown(const PointerEvent& event) {
    if (BelongsToAnother(event)) return;
    m_pointerId = event.PointerId;
    m_isPointerOverlap = true;  // a mouse may have rested here since before the last reset
    m_longPressed = false;
    if (m_interactive) SetOverlay(true, Look.FadeLength);
    PlayNativeSound(Feedback.DownPressSound, event);
    PlayPressAnimation();
    StopRoutine(m_longPress);
    // Starts even where long presses are off, as the routine asks for LongPressEnable after its
    // wait.
    m_longPress = StartRoutine(WaitForLongPress());
}

void UIButton::OnPointerUp(const PointerEvent& event) {
    if (BelongsToAnother(event)) return;
    // Comes before the other returns, so that the button is free for the next finger however this
    // press ends.
    m_pointerId.reset();
    StopRoutine(m_longPress);
    // If the finger has left the button, OnPointerExit has already faded the overlay.
    if (!m_isPointerOverlap) return;
    if (m_interactive) SetOverlay(false, Look.FadeLength);
    // Stands below the fade, so a button released during a block does not stay lit, and above the
    // sound and the press, which are dropped.
    if (IsBlocked() || event.IsLost) return;
    PlayNativeSound(Feedback.UpPressSound, event);
    if (!m_longPressed && !event.IsDragging) OnSinglePress();
}

void UIButton::OnPointerEnter(const PointerEvent& event) {
    if (BelongsToAnother(event)) return;
    m_isPointerOverlap = true;
    // A mouse that passes over with no button down is noted but does not light the button.
    if (IsPointerPress() && m_interactive) SetOverlay(true, Look.FadeLength);
}

void UIButton::OnPointerExit(const PointerEvent& event) {
    if (BelongsToAnother(event)) return;
    m_isPointerOverlap = false;
    // Coming back does not start the timing again, so a finger that left early and returned can
    // still make a single press but not a long one.
    StopRoutine(m_longPress);
    if (IsPointerPress() && m_interactive) SetOverlay(false, Look.FadeLength);
}

bool UIButton::IsBlocked() const { return BlockUIService::Blocked() && !IgnoresBlocks; }

void UIButton::OnSinglePress() {
    // A locked button explains itself whenever hints are on; an interactive one does so if
    // ShowHintIfInteractive is set too.
    if (HintEnable && (!m_interactive || ShowHintIfInteractive)) ShowHint();
    if (Feedback.LogicEventsEnable) PlayFeedback();
    if (m_interactive || InvokeNotInteractive) SinglePressInvoke();
}

Routine UIButton::WaitForLongPress() {
    co_yield LongPress();
    // Where long presses are off, m_longPressed stays false, and a hold of any length ends as a
    // single press.
    if (!LongPressEnable) co_return;
    // Set before the handlers run, so the release that follows is not taken for a single press.
    m_longPressed = true;
    if (HintEnable && HintShowOnLongPress) ShowHint();
    PlayFeedback();
    if (m_interactive || InvokeNotInteractive) LongPressInvoke();
}

// Without a delay, what a handler throws reaches the caller; with one, it is caught and logged.
// The delayed routine keeps a reference, so the event must outlive the wait.
void UIButton::Invoke(const Event<>& event, std::optional<Seconds> delay) {
    if (delay) {
        StartRoutine(DelayedInvoke(event, *delay));
    } else {
        event.Raise();
    }
}

Routine UIButton::DelayedInvoke(const Event<>& event, Seconds delay) {
    co_yield RoutineWait::For(delay);
    try {
        // Asked again here because a block may have begun during the delay.
        if (!IsBlocked()) event.Raise();
    } catch (...) {
        HVLogger::Exception("UIButton.DelayedInvokeAsync::", std::current_exception());
    }
}

void UIButton::SetOverlay(bool enable, Seconds length) const {
    // A separate overlay is faded if there is one; otherwise the button's own graphic changes
    // colour.
    if (Graphic* overlay = ComponentOf<Graphic>(m_overlay)) {
        overlay->CrossFade(enable ? Look.OverlayOnColor : Look.OverlayOffColor, length, FrameClock::Unscaled);
    } else if (Graphic* target = Target()) {
        target->CrossFade(enable ? Look.OverlayColor : Look.OriginalColor, length, FrameClock::Unscaled);
    }
}

void UIButton::SetLock(bool enable) {
    if (Graphic* lock = ComponentOf<Graphic>(m_lock)) {
        lock->CrossFade(enable ? Look.LockOnColor : Look.LockOffColor, kAtOnce);
    } else if (Graphic* target = Target()) {
        target->CrossFade(enable ? Look.LockColor : Look.OriginalColor, kAtOnce);
    }
    Recolor(Caption(), Look.LockButtonText, enable);
    Recolor(ComponentOf<TextLabel>(m_additionalText), Look.LockButtonAdditionalText, enable);
    SwapSprite(enable);
}

void UIButton::SwapSprite(bool isLocked) {
    Image* image = Object().GetComponent<Image>();
    if (!image || !Look.LockedSprite) return;
    // The locked sprite is not remembered as the active one. Locking twice therefore keeps the
    // first: from A the image goes to the locked sprite, stays there on the second call, and
    // returns to A when unlocked.
    if (image->Sprite != Look.LockedSprite) m_activeSprite = image->Sprite;
    image->Sprite = isLocked || !m_activeSprite ? Look.LockedSprite : m_activeSprite;
}

void UIButton::PlayPressAnimation() const {
    auto* animation = Object().GetComponent<Animation>();
    if (!animation || Look.PressAnimationClip.empty()) return;
    // Starts the clip over when presses follow each other faster than it plays.
    animation->Stop();
    animation->Play(Look.PressAnimationClip);
}

void UIButton::PlayNativeSound(SoundEventType sound, const PointerEvent& event) const {
    // The plain down and up sounds are for interactive buttons; a locked one answers with its
    // negative sound in PlayFeedback.
    if (Feedback.FeedbackEnable && Feedback.NativeEventsEnable && m_interactive && !event.IsDragging)
        PlaySound(sound);
}

void UIButton::PlayFeedback() const {
    // Without a sound system the vibration is left out as well.
    if (!Feedback.FeedbackEnable || !SoundSystemLocator::Instance()) return;
    PlaySound(m_interactive ? Feedback.PositivePressSound : Feedback.NegativePressSound);
    Vibro::Event(m_interactive ? Feedback.PositivePressVibro : Feedback.NegativePressVibro);
}

void UIButton::ShowHint() const {
    UIHintRich& hint = *Live(UI::HintRich());
    // The builder comes first, then the formatted text, then the string id, so whoever sets one
    // must clear those before it. An empty formatted text counts if UseRichHint is set; otherwise
    // the string id is used.
    if (HintBuilder) {
        const RichHintData data = HintBuilder();
        data.UseRichHint ? hint.SetDataAndShow(data) : hint.SetDescriptionAndShow(data.DescriptionText);
    } else if (FormattedHint && (UseRichHint || !FormattedHint->empty())) {
        hint.SetDescriptionAndShow(*FormattedHint);
    } else {
        hint.SetDescriptionAndShow(HintStringId);
    }
}

void UIButtonLongPress::OnPointerDown(const PointerEvent&) {
    m_longPressed = false;
    // Any finger that comes down starts the timing anew, as no pointer id is kept here.
    StopAllRoutines();
    StartRoutine(WaitForLongPress());
}

void UIButtonLongPress::OnPointerUp(const PointerEvent& event) {
    StopAllRoutines();
    // A lost pointer ends the timing but is no press.
    if (!m_longPressed && !event.IsLost) OnSinglePress.Raise();
}

Routine UIButtonLongPress::WaitForLongPress() {
    co_yield LongPress();
    m_longPressed = true;
    OnLongPress.Raise();
}

void GUIUtils::SetButtonInteractive(UIButton& button, bool value, LocalizationStringIds hint) {
    // The hint tells why the button is locked, so making it interactive turns the hint off.
    button.HintEnable = !value && hint != LocalizationStringIds::INVALID_STRING;
    if (button.HintEnable) {
        button.HintStringId = hint;
        // ShowHint would prefer a builder left from an earlier call to this id; the formatted text
        // is cleared below for the same reason.
        button.HintBuilder = nullptr;
    }
    button.FormattedHint.reset();
    // Changes nothing on a button that is already locked, so such a call replaces the hint alone.
    button.SetInteractive(value);
}

void GUIUtils::SetButtonInteractive(UIButton& button, bool value, OnHintBuildDelegate hintFunc) {
    button.HintEnable = !value && hintFunc;
    // Needs no clearing of the string id, since ShowHint asks the builder first.
    if (button.HintEnable) button.HintBuilder = std::move(hintFunc);
    button.FormattedHint.reset();
    button.SetInteractive(value);
}

void GUIUtils::SetButtonInteractive(UIButton& button, bool value, const std::string& hint) {
    button.HintEnable = !value && !hint.empty();
    if (button.HintEnable) button.HintBuilder = nullptr;
    // An empty hint, or an interactive button, leaves no text behind from an earlier call.
    button.FormattedHint = button.HintEnable ? std::optional(hint) : std::nullopt;
    button.SetInteractive(value);
}

}  // namespace zarn
