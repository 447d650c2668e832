/*
 * Shows reward cards side by side in a row of slots, brings them in one after the other, and later
 * fades them out or moves them aside for a new one. SetRewards builds the slots from a template,
 * fills each with a card from the caller's pool and leaves them invisible; RevealAsync then plays
 * them in. The slots on show stand in m_shown in the order of the row, and the count, the spacing
 * and the delays all come from that list. Clear hands the cards back to the pool and has to come
 * before the next SetRewards, which only appends.
 */
#include "client/meta/rewards/windows/RewardSlots.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/layout/LayoutGroups.h"
#include "client/layout/UIHelper.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::rewards {
namespace {

using namespace std::chrono_literals;

/// Between the cards: more than so many stand close together.
constexpr int REWARDS_SPACING_MIN = 5, REWARDS_SPACING_MAX = 35, REWARDS_SPACING_THRESHOLD_BY_COUNT = 6;

const TemplateClass<RewardSlotView> kSlotView;
const TemplateClass<RewardSlotsView> kSlotsView;

// The token reaches the wait alone: once the delay is over, the sound is played whatever becomes
// of the token.
Task<> PlayAfter(Seconds delay, SoundEventType sound, CancellationToken token) {
    co_await Delay(delay, std::move(token), FrameClock::Real);
    PlaySound(sound);
}

}  // namespace

void ShowAmount(TextLabel& label, const CommonRewardData& reward) {
    constexpr const char* UPGRADE_ICON = "<size=40><sprite name=\"icon_glow_arrow\"></size> ";
    const bool canUpgrade = reward.CanUpgrade();
    label.SetText((canUpgrade ? UPGRADE_ICON : "") + reward.GetAmountString());
    // Set in both cases, since a label can be given another reward later: without the nullopt it
    // would keep the colour of an upgrade.
    label.Gradient = canUpgrade ? std::optional(Shading{{}, ThemeValue<Color>("Good")}) : std::nullopt;
}

void RewardSlotView::ConstructReward(const CommonRewardData& reward) const {
    m_info->SetActive(reward.ProductItem->Type != ProductItemTypeEnum::AVATAR_ELEMENT);
    ShowAmount(*m_count, reward);
    // The text is given as a function that holds its own copy of the reward, so it does not depend
    // on the caller's object living on.
    SetLocalizedText(*m_hint, [reward] { return reward.GetHint(); });
    m_canUpgradeCountBackground->SetActive(reward.CanUpgrade());
    // The slot itself goes back to 1 because FadeOutAsync leaves it at 0. Only the place and the
    // info start hidden; the effect is opaque but inactive until its turn comes.
    CanvasGroupOf(*this).Alpha = CanvasGroupOf(*m_effect).Alpha = 1;
    CanvasGroupOf(RewardPlace->Object()).Alpha = CanvasGroupOf(*m_info).Alpha = 0;
    m_effect->SetActive(false);
}

Task<> RewardSlotView::AnimateAsync(Seconds delay, CancellationToken token) const {
    const Ref<Sequence> appearing = NewSequence({.Owner = &Object()});
    // With a delay of 0.2 s the flash starts at 0.2, card and info fade in from 0.55 to 0.75, and
    // the flash fades out from 0.9 to 1.1.
    appearing->AppendInterval(delay)
        .Append([shown = Live(m_effect.Get())] { shown->SetActive(true); })
        .AppendInterval(350ms)
        .Append(FadeTo(CanvasGroupOf(RewardPlace->Object()), 1, 200ms))
        .Join(PunchScale(*RewardPlace, Vector3(0.02f), 200ms, 1, 0))
        .Join(FadeTo(CanvasGroupOf(*m_info), 1, 200ms))
        .AppendInterval(150ms)
        .Append(FadeTo(CanvasGroupOf(*m_effect), 0, 200ms));
    return appearing->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

void RewardSlotsView::SetRewards(const std::vector<const CommonRewardData*>& rewards,
                                 CommonRewardsPool& cards, CommonRewardFlags moreFlags) {
    const auto show = [&](int index, RewardSlotView& slot) {
        Fill(slot, *rewards[index], cards, moreFlags);
        m_shown.push_back(&slot);
    };
    UIHelper::UpdateList<RewardSlotView>(std::ssize(rewards), *m_slotTemplate, m_slots, *m_row, show);
    m_slotTemplate->SetActive(false);
    // Comes after the list is filled, because the spacing depends on Count().
    Arrange();
}

void RewardSlotsView::Fill(RewardSlotView& slot, const CommonRewardData& reward, CommonRewardsPool& cards,
                           CommonRewardFlags moreFlags) {
    using enum CommonRewardFlags;
    const CardLook look{.Flags = StateComponents | NewSystemComponents | ShowHintOnSingleTap |
                                 ShowCurrencyPrefix | moreFlags};
    slot.ConstructReward(reward);
    auto& card = cards.SpawnRewardScaledByParent(*slot.RewardPlace, reward.ProductItem,
                                                 CommonRewardSource::Other, look, &reward.RewardItemData);
    card.SetGlow(reward.RewardItemData.IsNew);
    card.SetTalentBonusVisible(reward.IsTalentSlot);
    m_cards.push_back(&card);
}

void RewardSlotsView::Arrange() const {
    // Six cards still stand 35 apart, seven stand 5 apart.
    m_row->Object().GetComponent<ManualHorizontalLayoutGroup>()->Spacing =
        Count() > REWARDS_SPACING_THRESHOLD_BY_COUNT ? REWARDS_SPACING_MIN : REWARDS_SPACING_MAX;
    Live(Object().GetComponent<UnseenRewardsCountView>())->PrepareIfHasHiddenRewards();
}

Task<> RewardSlotsView::RevealAsync(SoundEventType sound, CancellationToken token) const {
    std::vector<Task<>> reveals;
    for (const auto& slot : m_shown) {
        // The size is read before the push, so it is the index of the slot: delays of 0, 0.1, 0.2
        // s and so on. The sounds are not part of the returned task, which waits for the
        // animations alone.
        const Seconds delay = kBetweenRewards * static_cast<double>(reveals.size());
        TaskUtils::HVForgetWithCancelling(PlayAfter(delay, sound, token));
        reveals.push_back(slot->AnimateAsync(delay, token));
    }
    return WhenAll(std::move(reveals));
}

void RewardSlotsView::FadeOutCount() const {
    Live(Object().GetComponent<UnseenRewardsCountView>())->FadeOutCount();
}

// The slots stay in m_shown and the cards in their places, merely transparent, so Clear is still
// needed afterwards.
Task<> RewardSlotsView::FadeOutAsync(CancellationToken token) const {
    std::vector<Task<>> fades;
    for (const auto& slot : m_shown) {
        const Seconds start = kBetweenRewards * static_cast<double>(fades.size());
        fades.push_back(FadeTo(CanvasGroupOf(*slot), 0, 200ms, {.Delay = start})->Ended(token));
    }
    return WhenAll(std::move(fades));
}

void RewardSlotsView::Clear(CommonRewardsPool& cards) {
    cards.DeSpawnRewards(m_cards);
    m_shown.clear();
}

Task<> RewardSlotsView::InsertAsync(RewardSlotView& slot, const CommonRewardData& reward,
                                    CommonRewardsPool& cards, CancellationToken token) {
    std::vector<Vector2> places;
    // The screen positions are taken before the new slot joins the row, as they are lost once the
    // row is laid out anew.
    for (const auto& other : m_shown) places.push_back(Canvas::LocalToScreen(RectOf(*other), Vector2(0)));
    slot.GetTransform().SetSiblingIndex(0);
    // This leaves the place of the new slot transparent. Only the others are moved here, so the
    // caller has to play AnimateAsync on the new one.
    Fill(slot, reward, cards, CommonRewardFlags::None);
    m_shown.insert(m_shown.begin(), &slot);
    Arrange();

    // They stand where they shall be, and glide there from where they were.
    std::vector<Task<>> moves;
    for (std::size_t i = 0; i < places.size(); ++i) {
        // The new slot is now at index 0, so the slot that was at i is found at i + 1.
        RectTransform& other = RectOf(*m_shown[i + 1]);
        const Vector2 target = other.AnchoredPosition();
        // The old place, seen from the new one, is the offset to start from: if it lay 120 to the
        // left, the slot starts at target.x - 120 and glides to target.x.
        other.SetAnchoredPosition(target + Vector2(Canvas::ScreenToLocal(other, places[i]).x, 0));
        moves.push_back(MoveAnchoredTo(other, Axis::X, target.x, 300ms, {.Ease = Ease::OutQuad})
                            ->Ended(token, TweenCancel::CompleteQuietly));
    }
    co_await WhenAll(std::move(moves));
}

}  // namespace zarn::rewards
