#pragma once
#include "client/gui/elements/UIToggle.h"
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/meta/rewards/card/RewardSets.h"
#include "platform/ui/controls/ScrollView.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
class RichHintUIService;
}

namespace zarn::rewards {
class CommonRewardsPool;
class RewardItemDataFactory;
class UIMainCommonRewardPools;
}  // namespace zarn::rewards

namespace zarn::pass {

using PrizeStep = Ref<AccountPrizeStep>;
const List<Ref<ProductItem>>& ItemsOf(const AccountPrizeStep& step);

class BPCollectAllConfirmationWindowView final : public OrderedWindowAbstract {
 public:
    Part<UIButton> GetButton{this, "Get"};
    Part<ScrollView> Rewards{this, "Rewards"};
};

/// Lists all rewards that wait, and asks whether to collect them.
class BPCollectAllConfirmationWindowUILayer final
    : public AskingWindowLayer<BPCollectAllConfirmationWindowView, List<PrizeStep>> {
 public:
    struct Services {
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<rewards::UIMainCommonRewardPools> Sets;
    };

    BPCollectAllConfirmationWindowUILayer(const Needs& needs, Services services);
    Task<bool> GetConfirmationAsync(List<PrizeStep> steps, CancellationToken token);

 private:
    void OnAsking(BPCollectAllConfirmationWindowView& view, const List<PrizeStep>& steps) override;
    void OnAnswered(BPCollectAllConfirmationWindowView& view) override;

    const Services m;
    std::vector<Live<rewards::CommonRewardSetViewPopUp>> m_sets;
};

class BPRewardSelectionView final : public OrderedWindowAbstract {
 public:
    Part<UIButton> GetButton{this, "Get"};
    Part<RectTransform> Rewards{this, "Rewards"};
    Part<UIToggleGroup> ToggleGroup{this, "Rewards"};
};

struct RewardChoice {
    List<PrizeStep> Steps;
    bool IsClosingAllowed = true;
};

/// Offers several rewards, of which the player chooses one; for many steps, one step after the other.
class BPRewardSelectionWindowUILayer final : public AskingWindowLayer<BPRewardSelectionView, RewardChoice> {
 public:
    struct Services {
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<rewards::RewardItemDataFactory> Data;
        std::shared_ptr<RichHintUIService> Hints;
    };

    BPRewardSelectionWindowUILayer(const Needs& needs, Services services);
    /// The place of the chosen item for each step. Nothing where the player has closed the window.
    Task<std::optional<std::vector<int>>> SelectRewardsAsync(RewardChoice choice, CancellationToken token);
    void CloseWindow() override;

 private:
    void OnAsking(BPRewardSelectionView& view, const RewardChoice& choice) override;
    void OnAnswered(BPRewardSelectionView& view) override;
    void ShowNextStep(BPRewardSelectionView& view);
    void ExplainAtPress(UIToggle& toggle, const Ref<ProductItem>& item) const;
    void OnGet(BPRewardSelectionView& view);
    void Clear(BPRewardSelectionView& view);

    const Services m;
    RewardChoice m_choice;
    std::vector<int> m_selected;
    std::vector<Live<rewards::UIMainCommonRewardView>> m_cards;
};

/// These two, and the one that explains the battle pass.
void UsePassWindows(Container& scene);

}  // namespace zarn::pass
