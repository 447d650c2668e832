/*
 * Spawns a card from the pools, sizes it, then spawns the parts its kind needs below it and stores
 * them in the card's handles. Parts are added in drawing order, so the order of the arguments to
 * Add is the order on screen. The card's handles are the shared state: Add overwrites them without
 * looking, and ReturnParts gives back what they hold and empties them. Parts must therefore go
 * back before a card is built again or returned itself.
 */
#include "client/meta/rewards/card/UIMainCommonRewardDirector.h"

namespace zarn::rewards {
namespace {

// The cast comes before the division: Medium45 gives 0.45, where dividing whole numbers would give
// 0.
float ScaleOf(RewardSize size) { return static_cast<float>(size) / 100; }

}  // namespace

UIMainCommonRewardView& UIMainCommonRewardDirector::BuildDefaultCard(Transform& parent, CardLook look,
                                                                     CardPanels panels) {
    Card& card = m_pools->Spawn<Card>(parent);
    BuildDefaultCard(card, look, panels);
    return card;
}

void UIMainCommonRewardDirector::BuildDefaultCard(Card& card, CardLook look, CardPanels panels) {
    // A kept card may still hold parts. Add would overwrite their handles, and they would stay
    // below the card with nothing left to return them.
    ReturnParts(card);
    Resize(card, look.Size);
    Add(card, card.RewardBackground, card.RewardFrame);
    if (HasFlag(look.Flags, CommonRewardFlags::SelectionComponents)) {
        Add(card, card.SelectionView);
        // This takes the card's rectangle, so it has to come after Resize.
        card.SelectionView->SetRectTransformForChangeSize(RectOf(card));
    }
    Add(card, card.RewardIcon);
    card.RewardIcon->SetPlace(panels.FullIcon ? IconPlace::Square : IconPlace::Full);
    if (panels.Currency) Add(card, card.RewardCurrencyView);
    if (panels.Multiplier) Add(card, card.RewardMultiplierView);
    if (panels.Tier) Add(card, card.RewardTierView);
    if (HasFlag(look.Flags, CommonRewardFlags::StateComponents)) {
        Add(card, card.RewardPulsatingGlowView, card.RewardGlowView, card.RewardOpenGlowView,
            card.CollectedShadeView, card.RewardLockView);
        // The open glow is scaled along with the card: at Normal, 50 percent, its scale is 0.5.
        card.RewardOpenGlowView->SetScale(ScaleOf(look.Size));
    }
    if (HasFlag(look.Flags, CommonRewardFlags::NewSystemComponents)) Add(card, card.RewardRibbonView);
    if (HasFlag(look.Flags, CommonRewardFlags::TalentSlot)) Add(card, card.TalentBonusView);
}

UIMainCommonRewardView& UIMainCommonRewardDirector::BuildArmyUnitOrBuildingCard(Transform& parent,
                                                                                RewardSize size) {
    Card& card = Begin(parent, size);
    Add(card, card.RewardBackground, card.RewardIcon, card.RewardFrame, card.RewardGlowView,
        card.RewardLevelView, card.ArmyLockView, card.RewardResourceRequirementsEnoughView,
        card.RewardBottomResourceRequirementsView, card.RewardRibbonView, card.ArmyGlowView,
        card.RewardNewView, card.ToningView);
    card.RewardIcon->SetPlace(IconPlace::Square);
    return card;
}

UIMainCommonRewardView& UIMainCommonRewardDirector::BuildArmyScrollCard(Transform& parent, RewardSize size) {
    Card& card = Begin(parent, size);
    Add(card, card.RewardBackground, card.RewardIcon, card.RewardFrame, card.RewardGlowView,
        card.ArmyLockView, card.RewardBottomResourceRequirementsView,
        card.RewardResourceRequirementsEnoughView, card.RewardScrollCountView, card.RewardScrollLevelView,
        card.RewardRibbonView, card.ArmyGlowView, card.ToningView);
    card.RewardIcon->SetPlace(IconPlace::Square);
    return card;
}

UIMainCommonRewardView& UIMainCommonRewardDirector::BuildCurrencyCard(Transform& parent, RewardSize size) {
    Card& card = Begin(parent, size);
    Add(card, card.RewardBackground, card.RewardIcon, card.RewardFrame, card.RewardCurrencyView);
    card.RewardIcon->SetPlace(IconPlace::Full);
    return card;
}

UIMainCommonRewardView& UIMainCommonRewardDirector::BuildPreviewRewardCard(bool isCurrency, Transform& parent,
                                                                           RewardSize size) {
    Card& card = Begin(parent, size);
    Add(card, card.RewardBackground, card.RewardIcon, card.RewardFrame, card.RewardCurrencyView,
        card.RewardChanceView, card.TalentBonusView);
    // The parts are the same for both kinds of reward; isCurrency decides just how the picture is
    // placed.
    card.RewardIcon->SetPlace(isCurrency ? IconPlace::Full : IconPlace::Square);
    return card;
}

CommonTutorialSlotView& UIMainCommonRewardDirector::AddTutorialSlot(Card& card, std::string slotName) {
    // A second call keeps the slot that is there and gives it the new name.
    if (!card.TutorialSlotView) Add(card, card.TutorialSlotView);
    card.TutorialSlotView->SetSlotName(std::move(slotName));
    return *card.TutorialSlotView;
}

void UIMainCommonRewardDirector::DestroyCard(Card& card, bool destroyRootView) {
    // Parts go back before the root does. Returning the root runs the card's Clear, which forgets
    // the handles without returning what they point to.
    ReturnParts(card);
    card.Object().Name = "item_common_reward_empty(Clone)";
    if (destroyRootView) m_pools->Return(card);
}

UIMainCommonRewardView& UIMainCommonRewardDirector::Begin(Transform& parent, RewardSize size) {
    Card& card = m_pools->Spawn<Card>(parent);
    Resize(card, size);
    return card;
}

void UIMainCommonRewardDirector::Resize(Card& card, RewardSize size) {
    card.GetTransform().SetLocalPosition(Vector3(0));
    // VeryBig leaves the rectangle's size as it is. Others scale DefaultSize: with 300, Small
    // gives 300 * 0.36 = 108.
    if (size != RewardSize::VeryBig) RectOf(card).SetSize(card.DefaultSize * ScaleOf(size));
}

void UIMainCommonRewardDirector::ReturnParts(Card& card) {
    card.ForEachPart([this](auto& part) {
        if (part) m_pools->Return(*part);
        // The handle is emptied because the pool may give the same part to another card next.
        part.Reset();
    });
}

}  // namespace zarn::rewards
