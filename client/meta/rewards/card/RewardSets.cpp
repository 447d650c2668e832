/*
 * Passes the choice state of a framed set on to its cards and fits the frame's paddings to it.
 */
#include "client/meta/rewards/card/RewardSets.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::rewards {
namespace {

const TemplateClass<CommonRewardSetView> kSet;
const TemplateClass<CommonRewardSetViewPopUp> kPopUp;

}  // namespace

void CommonRewardSetViewPopUp::DataParts(DataFields& data) {
    data("Paddings", m_paddings);
    data("PaddingsWithChoice", m_paddingsWithChoice);
}

void CommonRewardSetViewPopUp::SetIsChoiceReward(bool isRewardOnChoice) const {
    m_set->SetIsChoiceReward(isRewardOnChoice);
    auto& frame = *Live(Object().GetComponent<ManualHorizontalLayoutGroup>());
    frame.Paddings = isRewardOnChoice ? m_paddingsWithChoice : m_paddings;
    // Comes last, since both the choice mark and the paddings can change the space that the
    // layouts work out.
    RecalculateLayoutsAround(m_set->Object());
}

}  // namespace zarn::rewards
