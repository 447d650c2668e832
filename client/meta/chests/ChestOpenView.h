#pragma once
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/widgets/SingleRewardWithDescriptionView.h"
#include "client/meta/ads/AdsButtons.h"
#include "client/meta/preview/StagePicture.h"
#include "client/meta/rewards/windows/RewardSlots.h"

namespace zarn::chests {

/// The place of something that an advert adds. First it says so; then it holds the card, like its neighbours.
class AdsChestOpenRewardView final : public UIElement {
 public:
    void FillAdsView(std::string reward, RichHintData hint, bool isCoins) const;
    /// When the player wants to watch the advert.
    Task<> WaitForPressAsync(CancellationToken token) const;
    Task<> ShowFinalRewardAsync(CancellationToken token) const;
    rewards::RewardSlotView& Slot() const { return *Live(Object().GetComponent<rewards::RewardSlotView>()); }

 private:
    Part<SceneObject> m_preview{this, "Preview"}, m_cardIcon{this, "CardIcon"}, m_goldIcon{this, "GoldIcon"};
    Part<UIButton> m_hint{this, "About"};
    Part<ads::AdsButtonView> m_adsButton{this, "WatchAd"};
};

/// What of the window can be seen at a time. It knows nothing of chests: the layer says what comes next.
class ChestOpenView final : public OrderedWindowAbstract {
 public:
    static constexpr Seconds BUTTONS_SHOW_DELAY_IN_SECONDS{5}, BUTTONS_FADE_DURATION_IN_SECONDS{1};

    Part<UIButton> SkipAll{this, "SkipAll"}, TakeAll{this, "TakeAll"};
    /// All over the window.
    Part<UIButton> Tap{this, "Tap"};
    Part<preview::StagePicture> Preview{this, "Preview"};

    /// While the rewards come side by side, and while they go.
    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }

    void PrepareFirstScreen();
    /// The player can tap at once; who does not is told so after a while.
    Task<> LetTapAsync(LocalizationStringIds hint, CancellationToken token) const;
    void SetRewardsCount(int taken, int all) const;
    void SetTakeAllActive(bool isActive) const;
    void HideAllButtons() const;

    /// One reward, large and with all its texts. The token hurries it to its place.
    Task<> ShowSingleRewardAsync(rewards::CommonRewardData reward, rewards::CommonRewardsPool& cards,
                                 bool isFirst, CancellationToken token);
    Task<> ShowAllRewardsAsync(const std::vector<rewards::CommonRewardData>& all,
                               rewards::CommonRewardsPool& cards, const std::string& chestsCount,
                               SoundEventType sound, CancellationToken token);
    Task<> PrepareToCloseAsync(CancellationToken token);
    void DeSpawnRewards(rewards::CommonRewardsPool& cards);

    /// Before the others, which move aside.
    Task<AdsChestOpenRewardView*> AddAdvertAsync(const rewards::CommonRewardData& reward,
                                                 rewards::CommonRewardsPool& cards, std::string amount,
                                                 RichHintData hint, bool isCoins, CancellationToken token);

 private:
    Part<CanvasGroup> m_tapHint{this, "TapHint"};
    Part<TextLabel> m_tapText{this, "TapText"}, m_rewardsCount{this, "RewardsCount"},
        m_chestsCount{this, "ChestsCount"};
    Part<SingleRewardWithDescriptionView> m_card{this, "Card"};
    Part<rewards::RewardSlotsView> m_rewards{this, "Rewards"};
    Part<SceneObject> m_advertTemplate{this, "AdvertTemplate"};
    NotCopied<Live<rewards::UIMainCommonRewardView>> m_singleReward;
    NotCopied<std::vector<Live<AdsChestOpenRewardView>>> m_adverts;
};

}  // namespace zarn::chests
