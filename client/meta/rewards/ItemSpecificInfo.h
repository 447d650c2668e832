#pragma once
#include "client/meta/rewards/RewardItemData.h"
#include "platform/ui/View.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::rewards {

/// What the player has already of a reward, and how far that is from the next level. Template
/// "Rewards/ItemInfo".
class UIMainItemSpecificInfo final : public View {
 public:
    void SetData(const RewardItemData& data) const;

 private:
    Part<TextLabel> m_alreadyHasText{this, "AlreadyHas"}, m_hasValueText{this, "Has"},
        m_countText{this, "Count"};
    Part<Slider> m_hasSlider{this, "Progress"};
    Part<TextLabel> m_hasValueTextOnSlider{this, "Text"};
    Part<SceneObject> m_levelUpIcon{this, "LevelUp"};
};

}  // namespace zarn::rewards
