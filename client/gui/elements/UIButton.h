#pragma once
#include <optional>

#include "client/gui/elements/RichHintData.h"
#include "client/phone/Vibro.h"
#include "client/texts/TextOrId.h"
#include "platform/reactive/Event.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/View.h"

namespace zarn {

class DataFields;
class Graphic;
enum class SoundEventType : int;
class Sprite;
class TextLabel;

/// The colours of a button's text.
struct GradientSettings {
    Color OriginalColor, LockColor;

    void DataParts(DataFields& data);
};

/// How a button shows that it is pressed, or locked. The graphic on its own object is tinted, unless it has a
/// part "PressOverlay" or "LockOverlay", which then fades in and out.
struct ButtonLook {
    Color OriginalColor;
    Color OverlayColor{0.6886792f, 0.6886792f, 0.6886792f}, LockColor{0.5f, 0.5f, 0.5f};
    Color OverlayOnColor, OverlayOffColor{0, 0, 0, 0};
    Color LockOnColor{0.5f, 0.5f, 0.5f}, LockOffColor{0, 0, 0, 0};
    Seconds FadeLength{0.1};
    /// Takes the place of the image's sprite meanwhile.
    std::shared_ptr<const Sprite> LockedSprite;
    /// Of the parts "Text" and "AdditionalText".
    std::optional<GradientSettings> LockButtonText, LockButtonAdditionalText;
    /// The clip that the Animation on its object plays at a press.
    std::string PressAnimationClip;
    bool NeedRewindOnDisable = false;

    void DataParts(DataFields& data);
};

/// What is heard and felt of a button.
struct ButtonFeedback {
    ButtonFeedback();

    bool FeedbackEnable = false;
    /// Whether it goes down and up audibly, and whether a press is answered.
    bool NativeEventsEnable = true, LogicEventsEnable = false;
    SoundEventType DownPressSound, UpPressSound, PositivePressSound, NegativePressSound;
    VibroEventType PositivePressVibro = VibroEventType::None, NegativePressVibro = VibroEventType::None;

    void DataParts(DataFields& data);
};

/// The button of the whole client: `m_buy->OnSinglePressEvent.Add(this, &ShopView::OnBuy)`.
class UIButton : public View,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public PointerEnterHandler,
                 public PointerExitHandler {
 public:
    Event<> OnSinglePressEvent, OnLongPressEvent;

    /// A button that is not looks locked, and tells of no press unless InvokeNotInteractive is set.
    bool Interactive() const { return m_interactive; }
    void SetInteractive(bool interactive);
    bool InvokeNotInteractive = false;
    bool LongPressEnable = false;
    /// Works also while the client waits for something: for the buttons of dialogs, which want an answer.
    bool IgnoresBlocks = false;
    /// Where set, the events come that much later.
    std::optional<Seconds> SinglePressInvokeDelay, LongPressInvokeDelay;

    /// After a change, call ResetSettings.
    ButtonLook Look;
    ButtonFeedback Feedback;

    /// A locked button then explains itself when it is pressed; the two others ask for more.
    bool HintEnable = false;
    bool ShowHintIfInteractive = false, HintShowOnLongPress = false;
    // The hint is the first of these that is there. An empty text counts only with UseRichHint.
    OnHintBuildDelegate HintBuilder;
    std::optional<std::string> FormattedHint;
    LocalizationStringIds HintStringId{};
    bool UseRichHint = false;

    /// Its part "Text"; null for a button without a caption.
    TextLabel* Caption() const;
    Graphic* Target() const;
    bool IsPointerOverlap() const { return m_isPointerOverlap; }
    bool IsPointerPress() const { return m_pointerId.has_value(); }
    /// Forgets the pointer, and looks at once as it should.
    virtual void ResetSettings();

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override { ResetSettings(); }
    void OnDisabled() override;
    virtual void SinglePressInvoke() { Invoke(OnSinglePressEvent, SinglePressInvokeDelay); }
    virtual void LongPressInvoke() { Invoke(OnLongPressEvent, LongPressInvokeDelay); }

 private:
    bool BelongsToAnother(const PointerEvent& event) const {
        return m_pointerId && m_pointerId != event.PointerId;
    }
    bool IsBlocked() const;
    void OnSinglePress();
    Routine WaitForLongPress();
    void Invoke(const Event<>& event, std::optional<Seconds> delay);
    Routine DelayedInvoke(const Event<>& event, Seconds delay);

    void SetOverlay(bool enable, Seconds length) const;
    void SetLock(bool enable);
    void SwapSprite(bool isLocked);
    void PlayPressAnimation() const;
    void PlayNativeSound(SoundEventType sound, const PointerEvent& event) const;
    void PlayFeedback() const;
    void ShowHint() const;

    OptionalPart<SceneObject> m_overlay{this, "PressOverlay"}, m_lock{this, "LockOverlay"};
    OptionalPart<SceneObject> m_text{this, "Text"}, m_additionalText{this, "AdditionalText"};
    std::shared_ptr<const Sprite> m_activeSprite;
    bool m_interactive = true;
    std::optional<int> m_pointerId;  // the one that has pressed it
    bool m_isPointerOverlap = false, m_longPressed = false;
    RoutineHandle m_longPress;
};

/// Tells short presses from long ones, and does nothing else.
class UIButtonLongPress final : public Component,
                                public PointerDownHandler,
                                public PointerUpHandler,
                                public PointerExitHandler {
 public:
    Event<> OnSinglePress, OnLongPress;

    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override { StopAllRoutines(); }

 private:
    Routine WaitForLongPress();

    bool m_longPressed = false;
};

namespace GUIUtils {

/// Locks or frees the button. While it is locked, a press shows the hint, if one is given.
void SetButtonInteractive(UIButton& button, bool value, LocalizationStringIds hint = kNoTextId);
void SetButtonInteractive(UIButton& button, bool value, OnHintBuildDelegate hintFunc);
void SetButtonInteractive(UIButton& button, bool value, const std::string& hint);

}  // namespace GUIUtils

}  // namespace zarn
