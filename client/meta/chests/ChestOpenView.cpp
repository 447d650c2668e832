/*
 * Shows a chest's rewards in stages: a hint to tap, one large card at a time, then the whole row
 * with places for adverts. A caller starts with PrepareFirstScreen, lets single cards replace one
 * another, and goes on to ShowAllRewardsAsync; AddAdvertAsync then puts its places into that row.
 * Cards are borrowed from the pool that the caller passes in, and DeSpawnRewards hands them back
 * before new ones are shown. The longer steps are coroutines that a token can end early, and the
 * window may be destroyed while they are suspended.
 */
#include "client/meta/chests/ChestOpenView.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::chests {
namespace {

using namespace std::chrono_literals;
using rewards::CommonRewardData;

// The tags stay open on purpose of the layout: they hold for whatever is appended, so the count
// after them is white, large and bold.
constexpr const char* FORMAT_TAGS_FOR_REWARDS_COUNT = "  <voffset=-3><color=white><size=40><b>";
constexpr Seconds kFade{0.25};

const TemplateClass<AdsChestOpenRewardView> kAdvertView;
const TemplateClass<ChestOpenView> kChestOpenView;

}  // namespace

// The hint is moved into the builder, which hands out a copy at each call, so it can be opened
// again and again. Exactly one of the two icons is left on.
void AdsChestOpenRewardView::FillAdsView(std::string reward, RichHintData hint, bool isCoins) const {
    m_preview->SetActive(true);
    m_adsButton->SetReward(std::move(reward));
    m_cardIcon->SetActive(!isCoins);
    m_goldIcon->SetActive(isCoins);
    m_hint->HintBuilder = [hint = std::move(hint)] { return hint; };
    m_hint->HintEnable = m_hint->ShowHintIfInteractive = true;
}

// The source is shared with the handler, and TrySetResult makes a second press harmless. The
// subscription lives in the coroutine's frame, so it ends with the wait, whether by a press or by
// the token.
Task<> AdsChestOpenRewardView::WaitForPressAsync(CancellationToken token) const {
    const auto pressed = std::make_shared<TaskCompletionSource<>>();
    const Subscription waiting = m_adsButton->ButtonClicked.Subscribe([pressed] { pressed->TrySetResult(); });
    co_await WithCancellation(pressed->Task(), std::move(token));
}

// Clears the advert's offer away from the slot, then hands on the slot's own task, with no delay
// before it. The caller has to await it.
Task<> AdsChestOpenRewardView::ShowFinalRewardAsync(CancellationToken token) const {
    m_preview->SetActive(false);
    return Slot().AnimateAsync(Seconds(0), std::move(token));
}

void ChestOpenView::HideAllButtons() const {
    for (const Part<UIButton>* button : {&SkipAll, &Tap, &TakeAll}) (*button)->Object().SetActive(false);
    m_tapHint->Alpha = 0;
}

void ChestOpenView::PrepareFirstScreen() {
    HideAllButtons();
    for (const Part<TextLabel>* text : {&m_rewardsCount, &m_chestsCount}) (*text)->Object().SetActive(false);
    m_card->Hide();
    m_rewards->Object().SetActive(false);
    SkipAll->Object().SetActive(true);
    Preview->Object().SetActive(true);
}

// Does not complete by itself: after the hint has faded in, it waits for a condition that is never
// true, so the caller ends it through the token. With a delay of 5 seconds and a fade of 1, the
// hint is in full view after about 6. The Tap button stays active afterwards, until
// HideAllButtons.
Task<> ChestOpenView::LetTapAsync(LocalizationStringIds hint, CancellationToken token) const {
    const Live group(m_tapHint.Get());
    group->Alpha = 0;
    SetLocalizedText(*m_tapText, hint);
    Tap->Object().SetActive(true);
    co_await Delay(BUTTONS_SHOW_DELAY_IN_SECONDS, token);
    // Runs when the frame is destroyed, which is how a cancelled wait takes the hint away again.
    // The window may be gone by then, hence the test.
    const Subscription hiding([group] {
        if (group) group->Alpha = 0;
    });
    co_await FadeTo(*group, 1, BUTTONS_FADE_DURATION_IN_SECONDS)->Ended(token);
    co_await WaitUntil([] { return false; }, token);
}

void ChestOpenView::SetRewardsCount(int taken, int all) const {
    m_rewardsCount->Object().SetActive(true);
    // The text is given as a function that may run later, so both numbers are captured by value.
    // For 1 of 3 it ends in "1/3".
    SetLocalizedText(*m_rewardsCount, [=] {
        return Localized(LocalizationStringIds::REWARDS_RECEIVED_2) + FORMAT_TAGS_FOR_REWARDS_COUNT +
               fmt::format("{}/{}", taken, all);
    });
}

void ChestOpenView::SetTakeAllActive(bool isActive) const {
    TakeAll->Object().SetActive(isActive);
    if (!isActive) return;
    // Starts from nothing each time, since hiding the button leaves its alpha where it was.
    CanvasGroupOf(*TakeAll).Alpha = 0;
    FadeTo(CanvasGroupOf(*TakeAll), 1, kFade, {.Owner = &TakeAll->Object()});
}

// The reward is taken by value because the coroutine suspends while `data` refers into it. A
// cancelled token does not make the card vanish; it leads to the card's final state sooner.
Task<> ChestOpenView::ShowSingleRewardAsync(CommonRewardData reward, rewards::CommonRewardsPool& cards,
                                            bool isFirst, CancellationToken token) {
    using enum rewards::CommonRewardFlags;
    const Live window(this);
    if (!isFirst)
        co_await FadeTo(m_card->MainCanvasGroup(), 0, 100ms)->Ended(token, TweenCancel::KillQuietly);
    // The fade above suspends, and the window can be destroyed meanwhile; no member may be touched
    // before this test.
    if (!window) co_return;
    // Comes after the fade, so that the old card is still there while it disappears, and before
    // the spawn, because m_singleReward holds just one card to give back.
    DeSpawnRewards(cards);
    const rewards::CardLook look{.Flags = StateComponents | NewSystemComponents | ShowHintOnSingleTap |
                                          ShowCurrencyPrefix | TalentSlot};
    const rewards::RewardItemData& data = reward.RewardItemData;
    auto& card = cards.SpawnRewardScaledByParent(m_card->RewardPlace(), reward.ProductItem,
                                                 rewards::CommonRewardSource::Other, look, &data);
    card.SetGlow(data.IsNew);
    card.SetTalentBonusVisible(reward.IsTalentSlot);
    m_singleReward = &card;

    const auto type = reward.ProductItem->Type;
    m_card->Show();
    m_card->ConstructReward({.IsCurrency = type == ProductItemTypeEnum::CURRENCY,
                             .CanUpgrade = reward.CanUpgrade(),
                             .Title = data.TextTitle,
                             .Rarity = data.Rarity.value_or(RarityEnum::NORMAL),
                             .Description = rewards::CommonRewardsUtils::GetRewardDescription(type, data),
                             .Amount = reward.GetAmountString(),
                             .Hint = reward.GetHint()},
                            token, isFirst);
    try {
        co_await m_card->AnimateAsync();
    } catch (const OperationCanceledException&) {
    }
    // Reached after a full animation as well as after a hurried one, as the cancellation is
    // swallowed above. Other exceptions pass through to the caller.
    if (window) m_card->SetTargetRewardAnimationState();
}

Task<> ChestOpenView::ShowAllRewardsAsync(const std::vector<CommonRewardData>& all,
                                          rewards::CommonRewardsPool& cards, const std::string& chestsCount,
                                          SoundEventType sound, CancellationToken token) {
    HideAllButtons();
    DeSpawnRewards(cards);
    m_card->Hide();
    m_rewardsCount->Object().SetActive(false);
    m_chestsCount->Object().SetActive(true);
    m_chestsCount->SetText(chestsCount);
    m_rewards->Object().SetActive(true);
    std::vector<const CommonRewardData*> rewards;
    // The slots get pointers into `all`, not copies, so the caller's list must not be changed or
    // freed while they are in use.
    for (const CommonRewardData& reward : all) rewards.push_back(&reward);
    m_rewards->SetRewards(rewards, cards, rewards::CommonRewardFlags::TalentSlot);
    m_advertTemplate->SetActive(false);
    // Held until the reveal is over, or until cancellation unwinds the frame.
    const Subscription playing = AnimationState().PlayForNow();
    co_await m_rewards->RevealAsync(sound, std::move(token));
}

Task<> ChestOpenView::PrepareToCloseAsync(CancellationToken token) {
    HideAllButtons();
    m_rewardsCount->Object().SetActive(false);
    m_chestsCount->Object().SetActive(false);
    // Not awaited: the large card fades in 0.25 seconds alongside the row, and the row alone
    // decides when this task ends.
    if (m_card->IsActive()) FadeTo(m_card->MainCanvasGroup(), 0, kFade, {.Owner = &m_card->Object()});
    const Subscription playing = AnimationState().PlayForNow();
    m_rewards->FadeOutCount();
    co_await m_rewards->FadeOutAsync(std::move(token));
}

// Can be called repeatedly, as it leaves nothing behind to be returned twice. The row is cleared
// before the adverts are destroyed, because their slots were inserted into it with pooled cards.
void ChestOpenView::DeSpawnRewards(rewards::CommonRewardsPool& cards) {
    if (m_singleReward) cards.DeSpawnReward(*m_singleReward);
    m_singleReward = nullptr;
    m_rewards->Clear(cards);
    for (const auto& advert : m_adverts) advert->Object().DestroyNow();
    m_adverts.clear();
}

Task<AdsChestOpenRewardView*> ChestOpenView::AddAdvertAsync(const CommonRewardData& reward,
                                                            rewards::CommonRewardsPool& cards,
                                                            std::string amount, RichHintData hint,
                                                            bool isCoins, CancellationToken token) {
    SceneObject& object = SceneObject::Copy(*m_advertTemplate, {.Parent = &m_rewards->Row()});
    object.SetActive(true);
    AdsChestOpenRewardView* const advert = object.GetComponent<AdsChestOpenRewardView>();
    // Remembered before the first suspension, so DeSpawnRewards finds the place even when the
    // insertion is cancelled halfway.
    m_adverts.push_back(advert);
    advert->FillAdsView(std::move(amount), std::move(hint), isCoins);
    co_await m_rewards->InsertAsync(advert->Slot(), reward, cards, token);
    // Once cancelled, the place may have been destroyed already, so its pointer must not reach the
    // caller.
    token.ThrowIfCancellationRequested();
    co_return advert;
}

}  // namespace zarn::chests
