/*
 * Passes what a screen wants to show on to the parts a card happens to have. The setters test a
 * part's handle first, so a call for an absent part is dropped, and the card keeps no copy of the
 * value for a part added later. The director must therefore put the parts on before a screen fills
 * the card. Hiding a part switches off its object but keeps its handle, so it can be shown again
 * without a new spawn. Clear empties the handles and resets the rectangle when the card goes back
 * to its pool.
 */
#include "client/meta/rewards/card/UIMainCommonRewardView.h"

#include "platform/scene/TemplateFile.h"
#include "platform/ui/PressMeaning.h"

namespace zarn::rewards {
namespace {

const TemplateClass<UIMainCommonRewardView> kCard;

/// Shows or hides the part, where the card has it.
void Switch(const auto& part, bool isShown) {
    // The handle is left alone, so a hidden part still belongs to the card and goes back to the
    // pool with the others.
    if (part) part->Object().SetActive(isShown);
}

}  // namespace

UIMainCommonRewardView& UIMainCommonRewardView::SetInteractive(bool value) {
    // The button belongs to the background, so a card without one has nothing to switch.
    if (RewardBackground) GUIUtils::SetButtonInteractive(RewardBackground->Button(), value);
    return *this;
}

// Picture and frame

void UIMainCommonRewardView::SetRewardIcon(SpritePtr sprite) {
    if (RewardIcon) RewardIcon->SetSprite(std::move(sprite));
}

void UIMainCommonRewardView::SetRewardIcon(SpritePtr sprite, bool isSquare) {
    SetRewardIcon(std::move(sprite));
    // Square or Full replaces the place the director chose when it built the card.
    if (RewardIcon) RewardIcon->SetPlace(isSquare ? IconPlace::Square : IconPlace::Full);
}

void UIMainCommonRewardView::SetIconPanel(bool isNeedToFill) {
    // False changes nothing; it does not bring back the place the icon had before.
    if (RewardIcon && isNeedToFill) RewardIcon->SetPlace(IconPlace::Fill);
}

void UIMainCommonRewardView::SetRewardIconAnchors(Vector2 min, Vector2 max) {
    if (RewardIcon) RewardIcon->SetAnchors(min, max);
}

void UIMainCommonRewardView::SetForAvatarElement(bool isAvatarImage) {
    SetGrade(CardGrade::Avatar);
    // No other method here shows the amount again, so a card used for an avatar and then for
    // something with a count has to be rebuilt.
    Switch(RewardCurrencyView, false);
    if (RewardIcon) RewardIcon->SetForAvatarElement(isAvatarImage);
}

void UIMainCommonRewardView::SetRewardRarityAndAlignment(std::optional<RarityEnum> rarity,
                                                         CountAlignment alignment) {
    SetGrade(GradeOf(rarity));
    if (RewardCurrencyView) RewardCurrencyView->SetCurrencyRarityAndAlignment(rarity, alignment);
    // Without a rarity the scroll count keeps the look it had, while the other parts are handed
    // the empty value and deal with it themselves.
    if (RewardScrollCountView && rarity) RewardScrollCountView->SetRarity(rarity);
    if (CollectedShadeView) CollectedShadeView->SetRarity(rarity);
    if (ToningView) ToningView->SetRarity(rarity);
    if (RewardIcon) RewardIcon->SetRarity(rarity);
}

// Keeps background and frame on the same grade. SetArmyFeatureCardBackground goes past it on
// purpose of changing the background alone, so a later call here overrides that.
void UIMainCommonRewardView::SetGrade(CardGrade grade) {
    if (RewardBackground) RewardBackground->SetGrade(grade);
    if (RewardFrame) RewardFrame->SetGrade(grade);
}

void UIMainCommonRewardView::SetRewardCurrency(bool isGold) {
    SetGrade(isGold ? CardGrade::Gold : CardGrade::Base);
}

void UIMainCommonRewardView::SetArmyFeatureCardBackground() {
    if (RewardBackground) RewardBackground->SetGrade(CardGrade::Feature);
}

void UIMainCommonRewardView::SetShadow(bool isShaded) {
    if (RewardBackground) RewardBackground->SetShadow(isShaded);
}

// Background, frame and picture turn gray together; panels such as the amount or the level keep
// their colors.
void UIMainCommonRewardView::SetIsGray(bool isGray) {
    if (RewardBackground) RewardBackground->SetAsGray(isGray);
    if (RewardFrame) RewardFrame->SetAsGray(isGray);
    if (RewardIcon) RewardIcon->SetAsGray(isGray);
}

// Darkens through the picture itself and needs no extra part, unlike SetToning, which shows or
// hides the separate ToningView.
void UIMainCommonRewardView::SetDarkToning(bool isToning) {
    if (RewardIcon) RewardIcon->SetIconDarkToning(isToning);
}

void UIMainCommonRewardView::SetToning(bool isToned) { Switch(ToningView, isToned); }

// Amounts

void UIMainCommonRewardView::SetCount(std::string_view value, std::string_view prefix) {
    // The prefix reaches the currency panel alone. With value "5" and prefix "x", the scroll count
    // is given just "5".
    if (RewardCurrencyView) RewardCurrencyView->SetCurrencyText(value, prefix);
    if (RewardScrollCountView) RewardScrollCountView->SetCount(value);
}

void UIMainCommonRewardView::SetRewardCurrencyBackgroundGold(bool isGold) {
    // One way: false leaves a gold background gold.
    if (RewardCurrencyView && isGold) RewardCurrencyView->SetCurrencyBackgroundGold();
}

void UIMainCommonRewardView::SetRewardCurrencyBackgroundAnchors(Vector2 min, Vector2 max) {
    if (RewardCurrencyView) RewardCurrencyView->SetAnchors(min, max);
}

void UIMainCommonRewardView::SetMultiplier(std::optional<int> multiplier, const std::optional<Color>& color,
                                           bool isActive) {
    Switch(RewardMultiplierView, isActive);
    // The number and color are set even when the panel is hidden, so they are in place if it is
    // shown later.
    if (RewardMultiplierView) RewardMultiplierView->SetMultiplier(multiplier, color);
}

void UIMainCommonRewardView::SetTierPanel(int tier, std::optional<RarityEnum> rarity) {
    if (!RewardTierView) return;
    RewardTierView->SetTier(tier);
    RewardTierView->SetRarity(rarity);
}

void UIMainCommonRewardView::SetChance(int chance) {
    if (RewardChanceView) RewardChanceView->SetupChance(chance);
}

// The army

void UIMainCommonRewardView::SetRewardLevel(bool isEntityAvailable, std::string_view level, int subLevel,
                                            FactionEnum faction, std::optional<RarityEnum> rarity) {
    Switch(RewardLevelView, isEntityAvailable);
    // An unavailable entity has its panel hidden and not filled, so the panel keeps its old level
    // until a call with isEntityAvailable true.
    if (RewardLevelView && isEntityAvailable)
        RewardLevelView->SetLevelPanel(level, subLevel, faction, rarity);
}

void UIMainCommonRewardView::SetRewardLevel(bool isEntityAvailable, int level, FactionEnum faction,
                                            std::optional<RarityEnum> rarity) {
    // Level 7 becomes the text "7" with step 0 of the bar.
    SetRewardLevel(isEntityAvailable, std::to_string(level), 0, faction, rarity);
}

void UIMainCommonRewardView::SetLevelBarActive(bool value) {
    if (RewardLevelView) RewardLevelView->SetBarActive(value);
}

void UIMainCommonRewardView::SetScrollLevel(bool isEntityAvailable, std::string_view level,
                                            FactionEnum faction, std::optional<RarityEnum> rarity) {
    Switch(RewardScrollLevelView, isEntityAvailable);
    // The count goes with the level: a scroll that is not available shows neither. The count's
    // text comes from SetCount.
    Switch(RewardScrollCountView, isEntityAvailable);
    if (RewardScrollLevelView && isEntityAvailable)
        RewardScrollLevelView->SetLevelPanel(level, faction, rarity);
}

void UIMainCommonRewardView::SetScrollProgress(std::string_view text, float value, bool isXpEnough) {
    if (RewardScrollLevelView) RewardScrollLevelView->SetProgressBar(text, value, isXpEnough);
}

void UIMainCommonRewardView::SetBottomResourcePanel(bool isActive, std::optional<RarityEnum> rarity,
                                                    std::string_view text, ResourceType type) {
    const auto& panel = RewardBottomResourceRequirementsView;
    Switch(panel, isActive);
    // The panel is filled after it is switched on, and skipped when hidden, so the other arguments
    // do not matter when isActive is false.
    if (panel && isActive) panel->SetupResourcePanel(rarity, text, type);
}

void UIMainCommonRewardView::SetResourceEnoughPanel(bool isActive, ResourceType type, std::string_view text,
                                                    bool playAnimation) {
    const auto& panel = RewardResourceRequirementsEnoughView;
    Switch(panel, isActive);
    if (panel && isActive) panel->SetupResourcePanel(type, text, playAnimation);
}

void UIMainCommonRewardView::SetArmyLock(bool isActive, FactionEnum faction, bool isScroll,
                                         std::optional<RarityEnum> rarity, bool withoutProgressBars) {
    Switch(ArmyLockView, isActive);
    // Set up even when hidden, unlike the resource panels, so the arguments have to be valid with
    // isActive false too.
    if (ArmyLockView) ArmyLockView->SetLock(faction, isScroll, rarity, withoutProgressBars);
}

// States

void UIMainCommonRewardView::SetNewIcon(bool isActive) { Switch(RewardNewView, isActive); }

void UIMainCommonRewardView::SetRibbon(bool isActive) { Switch(RewardRibbonView, isActive); }

void UIMainCommonRewardView::SetArmyGlow(bool isActive) { Switch(ArmyGlowView, isActive); }

void UIMainCommonRewardView::SetTalentBonusVisible(bool visible) { Switch(TalentBonusView, visible); }

UIMainCommonRewardView& UIMainCommonRewardView::SetShadeActive(bool isActive, bool withIcon) {
    Switch(CollectedShadeView, isActive);
    if (CollectedShadeView) CollectedShadeView->SetIconActive(withIcon);
    return *this;
}

UIMainCommonRewardView& UIMainCommonRewardView::SetGlow(bool isActive) {
    Switch(RewardGlowView, isActive);
    return *this;
}

void UIMainCommonRewardView::SetPulsatingGlow(bool isActive, bool isPulsatingAnimationActive) {
    Switch(RewardPulsatingGlowView, isActive);
    // Set for the card itself, whether or not it has the glow part. A call with false is needed to
    // give the press its former meaning back.
    PressMeaning::Set(*this, isActive);
    if (!RewardIcon) return;
    if (isPulsatingAnimationActive) {
        RewardIcon->PlayPulsatingAnimation();
    } else {
        // The animation runs on the icon, not on the glow, so hiding the glow would not stop it.
        RewardIcon->CancelPulsatingAnimation();
    }
}

UIMainCommonRewardView& UIMainCommonRewardView::SetOpenGlow(bool active) {
    Switch(RewardOpenGlowView, active);
    return *this;
}

Task<> UIMainCommonRewardView::PlayOpenGlowAsync(int millisecondsDelay, std::function<void()> onOpenAction,
                                                 CancellationToken token) {
    // Without the part the task ends here and onOpenAction is not called; a caller must not rely
    // on it for steps that have to happen.
    if (!RewardOpenGlowView) co_return;
    co_await RewardOpenGlowView->PlayEffect(millisecondsDelay, std::move(onOpenAction), std::move(token));
}

UIMainCommonRewardView& UIMainCommonRewardView::SetLock(bool active) {
    Switch(RewardLockView, active);
    return *this;
}

UIMainCommonRewardView& UIMainCommonRewardView::SetLock(bool active, LockView::LockType type,
                                                        LockView::LockPositionType position) {
    // Type and position are set before the lock is shown, and also when it stays hidden.
    if (RewardLockView) {
        RewardLockView->SetType(type);
        RewardLockView->SetPosition(position);
    }
    return SetLock(active);
}

UIMainCommonRewardView& UIMainCommonRewardView::SetLock(bool active, LockView::LockType type,
                                                        LockView::LockPositionType position, Vector2 size) {
    SetLock(active, type, position);
    if (RewardLockView) RewardLockView->SetSize(size);
    return *this;
}

UIMainCommonRewardView& UIMainCommonRewardView::SetLock(bool active, LockView::LockType type,
                                                        LockView::LockPositionType position,
                                                        LocalizationStringIds hint) {
    // The button follows the lock: active true turns it off with the hint, false turns it on
    // again. The other overloads leave the button alone, so a card locked here has to be unlocked
    // here or through SetInteractive.
    if (RewardBackground) GUIUtils::SetButtonInteractive(RewardBackground->Button(), !active, hint);
    return SetLock(active, type, position);
}

UIMainCommonRewardView& UIMainCommonRewardView::SetLockLocalPosition(Vector2 position) {
    if (RewardLockView) RewardLockView->SetLocalPosition(position);
    return *this;
}

// The place

void UIMainCommonRewardView::ResizeByParent() {
    // Copies the size the parent has now; a later change of the parent is not followed. The card
    // must have a parent.
    RectOf(*this).SetSize(RectOf(GetTransform().Parent()->Object()).Size());
}

void UIMainCommonRewardView::Clear() {
    // This forgets the parts and does not return them. The director's ReturnParts has to run
    // first, or they would never get back to their pools.
    ForEachPart([](auto& part) { part.Reset(); });
    RectTransform& place = RectOf(*this);
    // With both anchors at the center, the size delta is the size itself, so the last line gives
    // the card exactly DefaultSize whatever its parent's size.
    place.SetAnchors(Vector2(0.5f));
    place.SetPivot(Vector2(0.5f));
    place.SetSizeDelta(DefaultSize);
}

}  // namespace zarn::rewards
