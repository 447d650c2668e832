#pragma once
#include "client/meta/rewards/card/UIMainCommonRewardPools.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"

namespace zarn::rewards {

/// In percent of a card's full size.
ENUM(RewardSize, Small = 36, Medium = 38, Medium45 = 45, MediumPlus = 46, Normal = 50, Normal64 = 64,
     Big = 69, VeryBig = 100)

/// StateComponents are the glows, the shade over what is collected, and the lock; NewSystemComponents the
/// ribbon on what is new. The rest speaks for itself.
FLAGS(CommonRewardFlags, None = 0, StateComponents = 1, SelectionComponents = 2, NewSystemComponents = 4,
      ShowHintOnSingleTap = 8, ShowHintOnLongTap = 16, ShowShadow = 32, ShowCurrencyPrefix = 128,
      TalentSlot = 256)

struct CardLook {
    RewardSize Size = RewardSize::VeryBig;
    CommonRewardFlags Flags = CommonRewardFlags::None;
};

struct CardPanels {
    /// A picture that covers the card.
    bool FullIcon = false;
    /// The amount.
    bool Currency = false;
    bool Multiplier = false, Tier = false;
};

/// Puts cards together. A card is empty then: CommonRewardsPool also fills it with a reward.
class UIMainCommonRewardDirector {
 public:
    using Card = UIMainCommonRewardView;
    static constexpr RewardSize DEFAULT_SIZE = RewardSize::VeryBig, DEFAULT_PREVIEW_SIZE = RewardSize::Normal;

    explicit UIMainCommonRewardDirector(std::shared_ptr<UIMainCommonRewardPools> pools)
        : m_pools(std::move(pools)) {}

    Card& BuildDefaultCard(Transform& parent, CardLook look, CardPanels panels);
    /// Onto a card that a view keeps. What it had on it goes back first.
    void BuildDefaultCard(Card& card, CardLook look, CardPanels panels);
    Card& BuildArmyUnitOrBuildingCard(Transform& parent, RewardSize size = DEFAULT_SIZE);
    Card& BuildArmyScrollCard(Transform& parent, RewardSize size = DEFAULT_SIZE);
    Card& BuildCurrencyCard(Transform& parent, RewardSize size = DEFAULT_SIZE);
    /// Of what may be in a chest.
    Card& BuildPreviewRewardCard(bool isCurrency, Transform& parent, RewardSize size = DEFAULT_PREVIEW_SIZE);

    /// Lets the tutorial point at the card.
    CommonTutorialSlotView& AddTutorialSlot(Card& card, std::string slotName);

    /// Without its root, the card stays where it is, empty.
    void DestroyCard(Card& card, bool destroyRootView = true);

 private:
    Card& Begin(Transform& parent, RewardSize size);
    /// Puts the parts on, each above those before it.
    void Add(Card& card, auto&... parts) {
        ((parts = &m_pools->Spawn<std::remove_reference_t<decltype(*parts)>>(card.GetTransform())), ...);
    }
    void ReturnParts(Card& card);
    static void Resize(Card& card, RewardSize size);

    const std::shared_ptr<UIMainCommonRewardPools> m_pools;
};

}  // namespace zarn::rewards
