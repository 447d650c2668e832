#pragma once
#include "client/gui/elements/UIElement.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "client/sound/SoundEventType.h"

namespace zarn::rewards {

/// How many the player has then, highlighted where that is enough for the next level.
void ShowAmount(TextLabel& label, const CommonRewardData& reward);

/// The place of a card, with the amount that the player has then below. Template "Rewards/Slot".
class RewardSlotView final : public UIElement {
 public:
    Part<RectTransform> RewardPlace{this, "RewardPlace"};

    /// Leaves the place empty for AnimateAsync.
    void ConstructReward(const CommonRewardData& reward) const;
    /// A flash, out of which the card comes. A cancellation ends it with everything in its place.
    Task<> AnimateAsync(Seconds delay, CancellationToken token) const;

 private:
    Part<SceneObject> m_effect{this, "Effect"}, m_info{this, "Info"};
    Part<TextLabel> m_count{this, "Count"}, m_hint{this, "Hint"};
    Part<SceneObject> m_canUpgradeCountBackground{this, "CountBackground"};
};

/// The cards of all that the player has got, side by side. They come and go one after the other. Template
/// "Rewards/Slots".
class RewardSlotsView final : public View {
 public:
    static constexpr Seconds kBetweenRewards{0.1};

    /// Leaves all places empty for RevealAsync.
    void SetRewards(const std::vector<const CommonRewardData*>& rewards, CommonRewardsPool& cards,
                    CommonRewardFlags moreFlags = CommonRewardFlags::None);
    /// The sound comes with each card.
    Task<> RevealAsync(SoundEventType sound, CancellationToken token) const;
    Task<> FadeOutAsync(CancellationToken token) const;
    /// How many more there are is no longer said.
    void FadeOutCount() const;
    void Clear(CommonRewardsPool& cards);

    /// A place before all others, which move aside. The caller gives an object with a RewardSlotView, below
    /// the row.
    Task<> InsertAsync(RewardSlotView& slot, const CommonRewardData& reward, CommonRewardsPool& cards,
                       CancellationToken token);
    Transform& Row() const { return *m_row; }
    int Count() const { return static_cast<int>(m_shown.size()); }

 private:
    void Fill(RewardSlotView& slot, const CommonRewardData& reward, CommonRewardsPool& cards,
              CommonRewardFlags moreFlags);
    void Arrange() const;

    Part<RectTransform> m_row{this, "Content"};
    Part<SceneObject> m_slotTemplate{this, "SlotTemplate"};
    NotCopied<std::vector<Live<RewardSlotView>>> m_slots;
    NotCopied<std::vector<Live<RewardSlotView>>> m_shown;
    NotCopied<std::vector<Live<UIMainCommonRewardView>>> m_cards;
};

}  // namespace zarn::rewards
