/*
 * Answers a tap on a reward with details about it. A universal reward is first resolved for the
 * given leagues; then a chest goes to the chest preview, and other items become a hint filled from
 * the factory's data.
 */
#include "client/meta/rewards/UniversalRewardInfoShowUtil.h"

#include "client/gui/elements/UIHintRich.h"
#include "core/text/StringUtils.h"

namespace zarn::rewards {
namespace {

/// "Rare unit", or else "Available for Footman".
std::string SubtitleOf(const RewardItemData& data) {
    if (!Trim(data.EntityRarityDescription).empty()) return data.EntityRarityDescription;
    // Both halves are needed, as one alone would make a broken phrase.
    if (Trim(data.TextAvailableForValue).empty() || Trim(data.TextHasOrAvailableFor).empty()) return "";
    return fmt::format("{} {}", data.TextHasOrAvailableFor, data.TextAvailableForValue);
}

}  // namespace

void UniversalRewardInfoShowUtil::ShowInfoForProductItem(const Ref<ProductItem>& item,
                                                         CommonRewardSource source, LeagueIds leagues) const {
    UniversalRewardInfo reward{item};
    // Throws HVException where the reward can't be resolved, and then nothing is shown.
    if (item->Type == ProductItemTypeEnum::UNIVERSAL_REWARD)
        reward = m.UniversalRewards->GetSpecificRewardByUniversalRewardWithFullInformation(item, leagues);
    // Tested after resolving, so a chest behind a universal reward counts too. Without a preview,
    // a chest gets the plain hint.
    if (reward.ProductItem->Type == ProductItemTypeEnum::CHEST && m.ChestPreview)
        return m.ChestPreview->ShowChest(reward, source);

    const RewardItemData data = m.Data->GetRewardDataByProductItem(reward.ProductItem);
    m.Hints->ShowHint({.TitleText = data.TextTitle,
                       .SubtitleText = SubtitleOf(data),
                       .DescriptionText = data.TextDescription,
                       .Rarity = data.Rarity});
}

}  // namespace zarn::rewards
