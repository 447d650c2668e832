#pragma once
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/meta/rewards/card/CardEffects.h"

namespace zarn::rewards {

/// The card of one reward, the same on every screen. It is a rectangle that knows its parts; the director
/// puts them on. What a card has no part for does nothing.
class UIMainCommonRewardView final : public UIElement, public IReusable {
 public:
    using LockView = UIMainCommonRewardLockView;

    // In the order of drawing on most cards.
    Live<UIMainCommonRewardBackgroundView> RewardBackground;
    Live<UIMainCommonRewardFrameView> RewardFrame;
    Live<UIMainCommonRewardIconView> RewardIcon;
    Live<UIMainCommonRewardLevelView> RewardLevelView;
    Live<UIMainCommonRewardScrollLevelView> RewardScrollLevelView;
    Live<UIMainCommonRewardResourceRequirementsView> RewardBottomResourceRequirementsView;
    Live<UIMainCommonRewardResourceRequirementsEnoughView> RewardResourceRequirementsEnoughView;
    Live<UIMainCommonRewardCurrencyView> RewardCurrencyView;
    Live<UIMainCommonRewardMultiplierView> RewardMultiplierView;
    Live<UIMainCommonRewardTierView> RewardTierView;
    Live<UIMainCommonRewardScrollCountView> RewardScrollCountView;
    Live<UIMainCommonRewardCollectedShadeView> CollectedShadeView;
    Live<UIMainCommonRewardOpenGlowView> RewardOpenGlowView;
    Live<UIMainCommonRewardGlowView> RewardGlowView;
    Live<UIMainCommonRewardPulsatingGlowView> RewardPulsatingGlowView;
    Live<UIMainCommonRewardLockView> RewardLockView;
    Live<UIMainCommonArmyLockView> ArmyLockView;
    Live<UIMainCommonRewardChanceView> RewardChanceView;
    Live<UIMainCommonRewardNewView> RewardNewView;
    Live<UIMainCommonRewardRibbonView> RewardRibbonView;
    Live<UIMainCommonArmyGlowView> ArmyGlowView;
    Live<CommonRewardSelectionView> SelectionView;
    Live<CommonRewardToningView> ToningView;
    Live<UIMainCommonRewardTalentBonusView> TalentBonusView;
    Live<CommonTutorialSlotView> TutorialSlotView;

    void ForEachPart(const auto& action) {
        std::apply([&action](auto&... part) { (action(part), ...); },
                   std::tie(RewardBackground, RewardFrame, RewardIcon, RewardLevelView, RewardScrollLevelView,
                            RewardBottomResourceRequirementsView, RewardResourceRequirementsEnoughView,
                            RewardCurrencyView, RewardMultiplierView, RewardTierView, RewardScrollCountView,
                            CollectedShadeView, RewardOpenGlowView, RewardGlowView, RewardPulsatingGlowView,
                            RewardLockView, ArmyLockView, RewardChanceView, RewardNewView, RewardRibbonView,
                            ArmyGlowView, SelectionView, ToningView, TalentBonusView, TutorialSlotView));
    }

    /// Of a card of the full size.
    Vector2 DefaultSize{300};

    // The card's button. Every card has one; what listens to it goes when the card does.

    Event<>& OnSinglePressEvent() const { return RewardBackground->Button().OnSinglePressEvent; }
    Event<>& OnLongPressEvent() const { return RewardBackground->Button().OnLongPressEvent; }
    UIMainCommonRewardView& SetInteractive(bool value);

    // Picture and frame

    void SetRewardIcon(SpritePtr sprite);
    /// A square picture covers the card.
    void SetRewardIcon(SpritePtr sprite, bool isSquare);
    void SetIconPanel(bool isNeedToFill);
    void SetRewardIconAnchors(Vector2 min, Vector2 max);
    void SetForAvatarElement(bool isAvatarImage);
    /// Frame, background and panels.
    void SetRewardRarityAndAlignment(std::optional<RarityEnum> rarity, CountAlignment alignment);
    /// Of crowns and the like, which have no rarity.
    void SetRewardCurrency(bool isGold);
    void SetArmyFeatureCardBackground();
    void SetShadow(bool isShaded);
    void SetIsGray(bool isGray);
    void SetDarkToning(bool isToning);
    void SetToning(bool isToned);

    // Amounts

    void SetCount(std::string_view value, std::string_view prefix = "");
    void SetArmyCount(std::string_view text, std::string_view prefix = "") { SetCount(text, prefix); }
    void SetRewardCurrencyBackgroundGold(bool isGold);
    void SetRewardCurrencyBackgroundAnchors(Vector2 min, Vector2 max);
    void SetMultiplier(std::optional<int> multiplier, const std::optional<Color>& color, bool isActive);
    void SetTierPanel(int tier, std::optional<RarityEnum> rarity);
    /// In percent.
    void SetChance(int chance);

    // The army

    /// The last step, 3, makes the bar full.
    void SetRewardLevel(bool isEntityAvailable, std::string_view level, int subLevel, FactionEnum faction,
                        std::optional<RarityEnum> rarity);
    void SetRewardLevel(bool isEntityAvailable, int level, FactionEnum faction,
                        std::optional<RarityEnum> rarity);
    void SetLevelBarActive(bool value);
    void SetScrollLevel(bool isEntityAvailable, std::string_view level, FactionEnum faction,
                        std::optional<RarityEnum> rarity);
    void SetScrollProgress(std::string_view text, float value, bool isXpEnough);
    void SetBottomResourcePanel(bool isActive, std::optional<RarityEnum> rarity, std::string_view text,
                                ResourceType type = ResourceType::None);
    void SetResourceEnoughPanel(bool isActive, ResourceType type, std::string_view text, bool playAnimation);
    void SetArmyLock(bool isActive, FactionEnum faction, bool isScroll, std::optional<RarityEnum> rarity,
                     bool withoutProgressBars);

    // States

    void SetNewIcon(bool isActive);
    void SetRibbon(bool isActive);
    void SetArmyGlow(bool isActive);
    void SetTalentBonusVisible(bool visible);
    /// What the player has already.
    UIMainCommonRewardView& SetShadeActive(bool isActive, bool withIcon);
    UIMainCommonRewardView& SetGlow(bool isActive);
    /// A press takes it, in place of explaining it.
    void SetPulsatingGlow(bool isActive, bool isPulsatingAnimationActive);
    void SetPulsatingGlow(bool isActive) { SetPulsatingGlow(isActive, isActive); }
    UIMainCommonRewardView& SetOpenGlow(bool active);
    /// Ends when the effect has begun, or at once without one. A cancellation ends it quietly.
    Task<> PlayOpenGlowAsync(int millisecondsDelay, std::function<void()> onOpenAction,
                             CancellationToken token);

    UIMainCommonRewardView& SetLock(bool active);
    UIMainCommonRewardView& SetLock(bool active, LockView::LockType type,
                                    LockView::LockPositionType position);
    UIMainCommonRewardView& SetLock(bool active, LockView::LockType type, LockView::LockPositionType position,
                                    Vector2 size);
    /// A locked card cannot be pressed, and says why.
    UIMainCommonRewardView& SetLock(bool active, LockView::LockType type, LockView::LockPositionType position,
                                    LocalizationStringIds hint);
    UIMainCommonRewardView& SetLockLocalPosition(Vector2 position);

    // The place

    void SetZeroPosition() { RectOf(*this).SetAnchoredPosition({0, 0}); }
    void ResizeByParent();
    /// Makes the card what a new one is, without parts.
    void Clear();
    void Create() override {}
    void Destroy() override { Clear(); }

    void DataParts(DataFields& data) { data("DefaultSize", DefaultSize); }

 private:
    void SetGrade(CardGrade grade);
};

}  // namespace zarn::rewards
