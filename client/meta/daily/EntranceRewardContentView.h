#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/CardScrolls.h"
#include "client/meta/daily/DayHeaderView.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::rewards {
class CommonRewardsPool;
class UIMainCommonRewardView;
}  // namespace zarn::rewards

namespace zarn::daily {

/// How a day of the monthly calendar looks.
struct EntranceRewardVisualizeData {
    rewards::CommonRewardData CommonRewardData;
    int RewardDay = 0;
    bool IsCurrentDay = false;
    /// On its day, or later.
    bool IsRewardReceived = false;
};

/// What can be done about a day besides taking its reward; one of them at most.
struct DayButtons {
    bool Redeem = false, WatchForMissed = false, WatchAgain = false;
};

/// A day of the monthly calendar. Template "Daily/Day".
class EntranceRewardRewardView final : public ElasticScrollElementView {
 public:
    Part<DayHeaderView> Header{this, "Header"};
    Part<RectTransform> RewardRoot{this, "Reward"};
    Part<UIButton> RedeemButton{this, "Redeem"}, AdsButton{this, "Watch"};

    bool HasButton() const {
        return RedeemButton->Object().IsActiveSelf() || AdsButton->Object().IsActiveSelf();
    }
    /// An advert brings today's reward again, and that of a missed day.
    void SetAdsByDay(bool isCurrentDay) const {
        m_currentDayAdsState->SetActive(isCurrentDay);
        m_redeemAdsState->SetActive(!isCurrentDay);
    }

 private:
    Part<SceneObject> m_currentDayAdsState{this, "Again"}, m_redeemAdsState{this, "CatchUp"};
};

/// The days of the month in a row, today's in the middle.
class EntranceRewardContentView final : public UIElement {
 public:
    Event<int> CommonRewardClicked, RedeemButtonClicked, AdsButtonClicked;

    void ScrollToRewardByDay(int rewardDay, bool instantScroll) const;
    void ConstructRewards(const std::vector<EntranceRewardVisualizeData>& rewards,
                          rewards::CommonRewardsPool& cards);
    void SetRewardButtons(int day, DayButtons buttons);
    void DeSpawnRewards(rewards::CommonRewardsPool& cards);
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    void PrepareWindow(int rewardsCount);
    void RecalculateGlowFrame(int selectedDay);
    UIElasticScroll& ElasticScroll() const {
        return *Live(m_scroll->Object().GetComponent<UIElasticScroll>());
    }

    Part<ScrollView> m_scroll{this, "Days"};
    Part<RectTransform> m_rewardGlowRect{this, "SelectionFrame"};
    float m_defaultHeight = 0, m_heightWithButton = 0;
    int m_rewardsCount = 0;
    NotCopied<std::vector<Live<EntranceRewardRewardView>>> m_rewards;
    NotCopied<std::vector<Live<rewards::UIMainCommonRewardView>>> m_commonRewardViews;
};

}  // namespace zarn::daily
