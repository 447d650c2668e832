#include "client/meta/rewards/ItemSpecificInfo.h"

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::rewards {
namespace {

const TemplateClass<UIMainItemSpecificInfo> kUIMainItemSpecificInfo;

void Say(const Part<TextLabel>& label, const std::string& text) {
    label->Object().SetActive(!text.empty());
    label->SetText(text);
}

}  // namespace

void UIMainItemSpecificInfo::SetData(const RewardItemData& data) const {
    const int has = data.HasValue.value_or(0), goal = data.HasMaxValue.value_or(0);
    const bool hasGoal = data.HasValue && goal > 0;
    Say(m_alreadyHasText, data.TextHasOrAvailableFor);
    Say(m_hasValueText, hasGoal ? "" : data.HasValue ? std::to_string(has) : data.TextAvailableForValue);
    Say(m_countText, data.Count.empty() ? "" : "+" + data.Count);

    m_hasSlider->Object().SetActive(hasGoal);
    m_levelUpIcon->SetActive(hasGoal && has >= goal);
    if (!hasGoal) return;
    m_hasSlider->SetValueWithoutNotify(std::min(static_cast<float>(has) / static_cast<float>(goal), 1.0f));
    m_hasValueTextOnSlider->SetText(Localized(LocalizationStringIds::SLASH_0_1, has, goal));
}

}  // namespace zarn::rewards
