#pragma once
#include "client/gui/widgets/CostButton.h"
#include "client/meta/entity/EntityInfoView.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::entity {

/// The strip below the model: the flag with the level, how far a scroll is on its way to the next one, and
/// the button that buys it. It comes up from below the screen.
class ArmyEntityInfoScreenProgressView final : public EntityInfoHidableViewAbstract {
 public:
    /// Says what experience is.
    Part<UIButton> ExperienceBarButton{this, "Experience"};

    void SetUpFlag(int level, FactionEnum faction) const;
    /// Without an end, no numbers are shown. A full bar shines.
    void SetExperience(int gained, std::optional<int> end) const;
    /// Points to the button while the next level can be bought. The arrow does not begin anew unless it is
    /// told to.
    void SetCanUpgrade(bool canUpgrade, bool restart);

    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }
    /// Hidden, below the screen.
    void RestoreTargetBottomPanelVisualState() const;
    void DataParts(DataFields& data) { data("Flag", m_flag); }

 protected:
    void OnDestroyed() override { StopArrow(); }

 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
    Task<> Move(float y, float alpha, CancellationToken token) const;
    void StartArrow();
    void StopArrow();

    UIFactionSpecificColor m_flag{this, "Flag"};
    Part<TextLabel> m_level{this, "Level"}, m_experience{this, "ExperienceText"};
    Part<Slider> m_slider{this, "ExperienceBar"};
    Part<SceneObject> m_shine{this, "ExperienceShine"};
    Part<CanvasGroup> m_hint{this, "CanUpgrade"};
    Part<Image> m_arrow{this, "Arrow"};
    NotCopied<Ref<Tween>> m_arrowMoves, m_hintAppears;
    bool m_canUpgrade = false;
};

/// The button itself. It goes away while the player reads what the new level has brought.
class EntityInfoUpgradeButtonView final : public UIElement {
 public:
    Part<CostButtonView> CostButton{this, "Promote"};

    // A cancellation brings them to their end at once.
    Task<> ShowWithFadeAsync(CancellationToken token);
    Task<> HideWithFadeAsync(CancellationToken token);
};

}  // namespace zarn::entity
