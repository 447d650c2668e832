/*
 * Fills the row of days with pooled reward cards and passes presses on as events that carry the
 * day. ConstructRewards has to come first, as it makes the places that SetRewardButtons and
 * ScrollToRewardByDay look up by day, counted from 0. The frame around the selected day grows when
 * that day has a button, so it is measured again both on a new selection and on a change of
 * buttons.
 */
#include "client/meta/daily/EntranceRewardContentView.h"

#include "client/gui/layers/ViewLoader.h"
#include "client/gui/lists/UIMainFastScroller.h"
#include "client/layout/UIHelper.h"
#include "client/meta/daily/EntranceRewardUtils.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::daily {
namespace {

const TemplateClass<EntranceRewardRewardView> kEntranceRewardRewardView;
const TemplateClass<EntranceRewardContentView> kEntranceRewardContentView;

}  // namespace

void EntranceRewardContentView::DataParts(DataFields& data) {
    data("FrameHeight", m_defaultHeight);
    data("FrameHeightWithButton", m_heightWithButton);
}

void EntranceRewardContentView::OnCreated() {
    ElasticScroll().SelectElement.Add(this, &EntranceRewardContentView::RecalculateGlowFrame);
}

// The places are made anew only when the number of days changes. Otherwise they stay, with the
// scroll's elements, and just their contents are replaced.
void EntranceRewardContentView::PrepareWindow(int rewardsCount) {
    if (std::exchange(m_rewardsCount, rewardsCount) == rewardsCount) return;
    UIElasticScroll::Elements elements;
    UIHelper::UpdateList<EntranceRewardRewardView>(
        rewardsCount, ViewTemplate("Daily/Day"), m_rewards, m_scroll->Content(),
        [&](int, EntranceRewardRewardView& reward) { elements.emplace_back(&reward); });
    ElasticScroll().SetElements(std::move(elements));
    ElasticScroll().RecalculateLayout();
}

void EntranceRewardContentView::ConstructRewards(const std::vector<EntranceRewardVisualizeData>& rewards,
                                                 rewards::CommonRewardsPool& cards) {
    PrepareWindow(static_cast<int>(rewards.size()));
    // The cards of the call before go back to the pool before new ones are taken from it.
    DeSpawnRewards(cards);
    // Places stay and cards come from a pool, so a press may still have its former listener.
    // Without Clear one press would raise the event twice, perhaps for another day.
    const auto listen = [this](Event<>& press, Event<int>& event, int day) {
        press.Clear();
        press.Add(this, [&event, day] { event.Raise(day); });
    };
    for (const EntranceRewardVisualizeData& reward : rewards) {
        const int day = reward.RewardDay;
        // RewardDay is the index of the place, so it has to lie between 0 and the number of
        // rewards less one.
        const EntranceRewardRewardView& place = *m_rewards[day];
        auto& card = cards.SpawnRewardScaledByParent(*place.RewardRoot, reward.CommonRewardData.ProductItem,
                                                     rewards::CommonRewardSource::Other, kCardOfDay,
                                                     &reward.CommonRewardData.RewardItemData);
        m_commonRewardViews.emplace_back(&card);
        card.SetPulsatingGlow(reward.IsCurrentDay && !reward.IsRewardReceived);
        card.SetShadeActive(reward.IsRewardReceived, /*withIcon=*/true);
        place.Header->Show(day, reward.IsCurrentDay);
        listen(card.OnSinglePressEvent(), CommonRewardClicked, day);
        listen(place.RedeemButton->OnSinglePressEvent, RedeemButtonClicked, day);
        listen(place.AdsButton->OnSinglePressEvent, AdsButtonClicked, day);
    }
}

// Both kinds of advert share one button and differ in the state it shows. The frame is measured
// last, because HasButton reads what was switched on or off just before. A day that is not
// selected is measured when it becomes so.
void EntranceRewardContentView::SetRewardButtons(int day, DayButtons buttons) {
    const EntranceRewardRewardView& reward = *m_rewards.at(day);
    reward.RedeemButton->Object().SetActive(buttons.Redeem);
    reward.AdsButton->Object().SetActive(buttons.WatchForMissed || buttons.WatchAgain);
    reward.SetAdsByDay(buttons.WatchAgain);
    if (ElasticScroll().SelectedIndex() == day) RecalculateGlowFrame(day);
}

void EntranceRewardContentView::RecalculateGlowFrame(int selectedDay) {
    const float height = m_rewards.at(selectedDay)->HasButton() ? m_heightWithButton : m_defaultHeight;
    m_rewardGlowRect->SetSize({m_rewardGlowRect->Size().x, height});
}

void EntranceRewardContentView::ScrollToRewardByDay(int rewardDay, bool instantScroll) const {
    EntranceRewardRewardView& reward = *m_rewards.at(rewardDay);
    // A jump has no end to wait for, so the selection is set and the end of scrolling reported by
    // hand. The smooth way reports it from the scroller's callback.
    if (instantScroll) {
        UICollectionScroller::ScrollTo(*m_scroll, RectOf(reward),
                                       {.Axis = UICollectionScroller::Axis::Horizontal});
        ElasticScroll().SetElementSelectedDragValues(reward);
        ElasticScroll().OnForceScrollingStateChanged(true);
    } else {
        Live(m_scroll->Object().GetComponent<UIMainFastScroller>())->ScrollTo(reward, [this](bool hasEnded) {
            ElasticScroll().OnForceScrollingStateChanged(hasEnded);
        });
    }
}

// Takes the same pool that ConstructRewards was given.
void EntranceRewardContentView::DeSpawnRewards(rewards::CommonRewardsPool& cards) {
    cards.DeSpawnRewards(m_commonRewardViews);
}

}  // namespace zarn::daily
