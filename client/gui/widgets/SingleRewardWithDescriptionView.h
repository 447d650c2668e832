#pragma once
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "core/tasks/Period.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// The part of a reward's card that carries the picture from where it appears to its place.
class SingleRewardWithDescriptionVFXView final : public View {
 public:
    Part<SceneObject> CachedVfx{this, "Particles"};
    Part<CanvasGroup> ParticlesCanvasGroup{this, "Particles"}, RewardCanvasGroup{this, "RewardPlace"};
    Part<RectTransform> RewardPlace{this, "RewardPlace"};
    Vector2 StartPos{0}, TargetPos{0};
    /// For the first card of a series.
    float FirstStartYPos = 0;

    void PrepareToAnimate(bool isFirstReward) const;
    void ShowTarget() const;
    void DataParts(DataFields& data);
};

/// Presents one reward that the player has got. Template "Widgets/RewardCard".
class SingleRewardWithDescriptionView final : public UIElement {
 public:
    struct Reward {
        /// A currency has colours of its own, whatever its rarity.
        bool IsCurrency = false, CanUpgrade = false;
        std::string Title;
        RarityEnum Rarity = RarityEnum::NORMAL;
        std::string Description, Amount, Hint;
    };

    /// Leaves the card ready for its reveal, which the token stops.
    void ConstructReward(const Reward& reward, const CancellationToken& interfaceToken, bool isFirstReward);
    /// The animation state stays on afterwards.
    Task<> AnimateAsync();
    /// Skips to the end.
    void SetTargetRewardAnimationState();

    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }
    /// The caller puts the reward's picture here.
    RectTransform& RewardPlace() const { return *m_withDescriptionVFXView->RewardPlace; }
    CanvasGroup& MainCanvasGroup() const { return CanvasGroupOf(*this); }

    void DataParts(DataFields& data);

 protected:
    void OnUpdate() override;
    void OnDisabled() override;

 private:
    struct FlagColors {
        Color Background, Frame, Text;

        void DataParts(DataFields& data);
    };

    Part<Image> m_flagBackground{this, "FlagBackground"}, m_flagFrame{this, "FlagFrame"};
    Part<Image> m_canUpgradeCountBackground{this, "CountBackground"};
    Part<TextLabel> m_name{this, "Name"}, m_rarity{this, "Rarity"}, m_hint{this, "Hint"},
        m_count{this, "Count"};
    Part<SingleRewardWithDescriptionVFXView> m_withDescriptionVFXView{this, "Effect"};
    Part<CanvasGroup> m_infoCanvasGroup{this, "Info"};
    Map<RarityEnum, FlagColors> m_colorsByRarity;
    FlagColors m_currencyColors;
    Color m_upgradeCountColor;
    Seconds m_reachingYTime{0.5}, m_reachingXTime{0.3}, m_startDelay{0.3};
    CancellationToken m_interface;  // it ends the animation, too
    NotCopied<Period> m_animation;
};

}  // namespace zarn
