#pragma once
#include "client/gui/elements/RichHintData.h"
#include "client/meta/rewards/RewardItemDataFactory.h"
#include "client/meta/rewards/UniversalRewardInfoShowUtil.h"
#include "client/meta/rewards/card/UIMainCommonRewardDirector.h"

namespace zarn {
struct CardInfo;
class RichHintUIService;
}  // namespace zarn

namespace zarn::rewards {

/// The everyday way to a reward's card: puts one below a parent, filled, and takes it away again. A card that
/// dies with its parent instead is lost to the next window, so a window gives back what it has spawned.
class CommonRewardsPool {
 public:
    using Card = UIMainCommonRewardView;
    using Item = Ref<ProductItem>;
    struct Needs {
        std::shared_ptr<UIMainCommonRewardDirector> Director;
        std::shared_ptr<RewardItemDataFactory> Data;
        std::shared_ptr<UniversalRewardInfoShowUtil> Info;
        std::shared_ptr<RichHintUIService> Hints;
    };

    explicit CommonRewardsPool(Needs needs) : m(std::move(needs)) {}

    Card& SpawnReward(Transform& parent, const Item& item, CommonRewardSource source, CardLook look);
    /// One card for each item, in their order.
    std::vector<Live<Card>> SpawnRewards(Transform& parent, const List<Item>& items,
                                         CommonRewardSource source, CardLook look);
    /// As large as its parent. `data` saves looking it up again; `spriteIndex` chooses among the icons of a
    /// currency.
    Card& SpawnRewardScaledByParent(Transform& parent, const Item& item, CommonRewardSource source,
                                    CardLook look, const RewardItemData* data = nullptr, int spriteIndex = 0);
    Card& SpawnRewardWithFullIcon(Transform& parent, const Item& item, CommonRewardSource source,
                                  CardLook look, CardPanels panels);

    /// Shows something that has no product: its picture, a text below, and the hint at a press.
    Card& SpawnEntityCard(Transform& parent, SpritePtr sprite, bool isLocked, std::string_view text,
                          RichHintData hint, std::optional<RarityEnum> rarity = {});
    Card& SpawnCardForPremiumPreviewWindow(Transform& parent, const RewardItemData& data,
                                           std::function<void()> onIconPressed);
    /// Of what a division opens.
    Card& SpawnCardForLeagues(Transform& parent, const CardInfo& card, SpritePtr icon,
                              CardLook look = {.Size = RewardSize::Small});

    void DeSpawnReward(Card& card, bool destroyRootView = true) {
        m.Director->DestroyCard(card, destroyRootView);
    }
    /// Leaves the list empty.
    void DeSpawnRewards(std::vector<Live<Card>>& cards, bool destroyRootViews = true);

    /// For cards that a view keeps: fills them anew.
    void SetupCommonRewardView(Card& card, const Item& item, CommonRewardSource source, CardLook look);
    void SetupCommonRewardViews(const std::vector<Live<Card>>& cards, const List<Item>& items,
                                CommonRewardSource source, CardLook look);
    /// For cards that the director has built.
    void FillCommonRewardView(Card& card, const Item& item, const RewardItemData& data,
                              CommonRewardSource source, CommonRewardFlags flags, int spriteIndex = 0);

 private:
    /// Takes the place of what a press on the card does.
    void OnPress(Card& card, std::function<void()> action);

    const Needs m;
};

}  // namespace zarn::rewards
