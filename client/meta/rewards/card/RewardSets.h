#pragma once
#include "client/layout/LayoutGroups.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"

namespace zarn::rewards {

/// Cards that belong together, perhaps to choose one of them.
class CommonRewardSetView final : public UIElement, public IReusable {
 public:
    /// Filled by whoever spawns the cards.
    std::vector<Live<UIMainCommonRewardView>> RewardViews;

    Transform& RewardSpawnLocation() const { return m_cards->GetTransform(); }
    /// Marks the cards as a choice of one.
    void SetIsChoiceReward(bool isChoiceReward) const { m_choice->SetActive(isChoiceReward); }

    void Create() override { SetIsChoiceReward(false); }
    void Destroy() override { RewardViews.clear(); }

 private:
    Part<ManualHorizontalLayoutGroup> m_cards{this, "Cards"};
    Part<SceneObject> m_choice{this, "Choice"};
};

/// A set in a frame.
class CommonRewardSetViewPopUp final : public UIElement {
 public:
    CommonRewardSetView& SetView() const { return *m_set; }
    void SetIsChoiceReward(bool isRewardOnChoice) const;
    void DataParts(DataFields& data);

 private:
    Part<CommonRewardSetView> m_set{this, "Set"};
    LayoutPaddings m_paddings, m_paddingsWithChoice;
};

}  // namespace zarn::rewards
