#pragma once
#include "client/gui/elements/NextPress.h"
#include "client/meta/entity/info/StatRows.h"
#include "platform/motion/Tween.h"

namespace zarn {
class CanvasGroup;
class UIButton;
}  // namespace zarn

namespace zarn::entity {

/// What the new level has brought. The player reads it before anything else.
class EntityInfoNewMajorLvlView final : public UIElement {
 public:
    Part<UIButton> ContinueButton{this, "Continue"};

    /// Framed lines come first.
    void ConstructWindow(std::vector<DeltaFieldNewData> lines);
    /// The header appears, then the lines rise one after the other, and in the end the button. A cancellation
    /// brings it to its end at once.
    Task<> AnimatePanelAsync(CancellationToken token);

 private:
    Part<CanvasGroup> m_header{this, "Header"}, m_button{this, "Continue"};
    Part<RectTransform> m_lines{this, "Lines"};
    NotCopied<std::vector<Live<ArmyEntityInfoScreenDeltaFieldView>>> m_rows;
};

/// The same in short: a panel that unfolds, stays for a while and folds up by itself. Template
/// "Entity/MinorLevelUp". No screen opens it.
class EntityInfoNewMinorLvlView final : public UIElement {
 public:
    void ConstructPanel(const std::vector<DeltaFieldNewData>& lines);
    /// Folded up.
    void PrepareToAnimate() const;
    Task<> AnimatePanelAsync(CancellationToken token) const;
    Task<> HidePanelDelayedAsync(CancellationToken token);
    /// One after the other; nobody waits for them.
    void AnimateAndHidePanelAsync(CancellationToken token);
    void DataParts(DataFields& data) { data("HideDelay", m_hideDelay); }

 private:
    std::vector<CanvasGroup*> Lines() const;
    Ref<Tween> Unfold(float height, Seconds duration) const;

    Part<CanvasGroup> m_panel{this, "Panel"};
    Part<RectTransform> m_lines{this, "Lines"};
    Seconds m_hideDelay{2};
    NotCopied<std::vector<Live<ArmyEntityInfoScreenDeltaFieldView>>> m_rows;
};

/// What the next level would bring. It goes as soon as anything is pressed.
class EntityInfoUpgradePreviewView final : public UIElement {
 public:
    /// Above the bar with the experience, which only scrolls have.
    void SetY(bool forScroll) const;
    void ConstructPreview(const std::vector<DeltaFieldNewData>& lines);
    /// For a last level.
    void ConstructEmptyPreview();
    void DataParts(DataFields& data);

 private:
    void OnEnabled() override;
    void OnLateUpdate() override;

    float m_yForScroll = 0, m_yForOther = 0;
    NextPress m_nextPress;
    Part<TextLabel> m_noMore{this, "NoMore"};
    NotCopied<std::vector<Live<ArmyEntityInfoScreenDeltaFieldView>>> m_rows;
};

}  // namespace zarn::entity
