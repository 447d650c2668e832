#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/texts/Localizators.h"
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

// What the tutorial shows on a screen. There is one of each in a scene; they stand over the slots, and follow
// them.

namespace zarn::tutorial {

/// Has its animations from the moment it is shown until it is hidden.
class AnimatedPointerView : public UIElement {
 protected:
    void OnDisabled() override;
    void Play(Ref<Tween> tween) { m_animations.push_back(std::move(tween)); }
    void StopAnimations();

 private:
    NotCopied<std::vector<Ref<Tween>>> m_animations;
};

/// A hand that taps. Template "Tutorial/Arrow".
class TutorialArrowView final : public AnimatedPointerView {
 public:
    void PlaceInSlot(const CommonTutorialSlotView& slot);
    void DataParts(DataFields& data);

 private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;
    void PlayCircle(RectTransform& circle, Seconds delay);

    Part<RectTransform> m_arrowHand{this, "Hand"}, m_firstCircle{this, "Circle1"},
        m_secondCircle{this, "Circle2"}, m_glow{this, "Glow"};
    Seconds m_handSpeed{0.4}, m_mainDelay{0.25}, m_glowFadeOutDuration{0.1}, m_glowFadeInDuration{0.2};
    Vector2 m_handPositionTarget{-12, 12}, m_circleSizeTarget{150}, m_glowSizeTarget{90};
    NotCopied<Live<const CommonTutorialSlotView>> m_slot;
};

/// Four corners around an element. Template "Tutorial/Frame".
class TutorialFrameView final : public AnimatedPointerView {
 public:
    void PlaceInSlot(const CommonTutorialSlotView& slot);
    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;
    void PlayAnimations(const CommonTutorialSlotView& slot);

    Part<RectTransform> m_cornerParent{this, "Body"};
    Part<Image> m_glowCenter{this, "Glow"};
    Seconds m_appearAnimationDuration{0.35}, m_loopAnimationDuration{0.35};
    NotCopied<Live<const CommonTutorialSlotView>> m_slot;
};

/// A text beside a slot. Template "Tutorial/Hint".
class TutorialHintView final : public AnimatedPointerView, public ILocalizable {
 public:
    /// Only where it covers the screen.
    Part<UIButton> CloseButton{this, "Close"};
    Part<UIButton> Bubble{this, "Bubble"};

    /// The slot has a place for it.
    void PlaceInSlot(const CommonTutorialSlotView& slot, LocalizationStringIds text, bool needBlock);
    /// Also fits the bubble.
    void Localize() override;
    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;
    void PlayAnimations(const CommonTutorialSlotView& slot);
    Vector2 PlaceOf(const CommonTutorialSlotView& slot) const;
    /// How far the bubble's middle may be from that of the screen.
    Vector2 Room() const;

    Part<RectTransform> m_hintWindow{this, "Bubble"}, m_directionArrow{this, "Arrow"};
    Part<CanvasGroup> m_bubble{this, "Bubble"};
    Part<TextLabel> m_descriptionRichText{this, "Text"};
    LocalizationStringIds m_text = kNoTextId;
    float m_maxWidth = 1000;
    Vector2 m_borderOffset{25, 45}, m_paddings{34, 25};
    Seconds m_appearAnimationDelay{0.1}, m_appearAnimationDuration{0.35};
    NotCopied<Live<const CommonTutorialSlotView>> m_slot;
    Vector2 m_place{0}, m_room{0};  // where the slot was, and how far the bubble could go, when it appeared
};

/// Leaves only one element free to be tapped, and keeps lists around it from scrolling. Template
/// "Tutorial/HardLock".
class TutorialHardLockPanel final : public UIElement {
 public:
    void ShowLockPanel(const RectTransform& target);

 private:
    void OnDisabled() override;
    void OnLateUpdate() override;

    Part<RectTransform> m_top{this, "Top"}, m_bottom{this, "Bottom"}, m_left{this, "Left"},
        m_right{this, "Right"};
    NotCopied<Live<const SceneObject>> m_target;
    NotCopied<std::vector<Live<ScrollView>>> m_lockedScrolls;
};

}  // namespace zarn::tutorial
