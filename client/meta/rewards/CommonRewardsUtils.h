#pragma once
#include <optional>
#include <string>

#include "client/meta/rewards/RewardItemData.h"

namespace zarn {
struct ProductItem;
enum class ProductItemTypeEnum : int;
}  // namespace zarn

/// The texts that cards, hints and windows say of rewards alike.
namespace zarn::rewards::CommonRewardsUtils {

/// The icon that stands before an amount; empty for what has none.
std::string GetPrefixForChestReward(const ProductItem& item);
/// Empty, and an error in the log, for a currency without an icon.
std::string GetPrefixForCurrency(int currencyId);

/// "Rare unit"; empty for random cards.
std::string GetSubtitle(CardTypeEnum type, std::optional<RarityEnum> rarity);
/// What kind of thing a reward is; empty for what has no such text.
std::string GetRewardDescription(ProductItemTypeEnum type, const RewardItemData& data);

/// The paid track of the battle pass, which has a picture instead of an amount.
bool IsBattlePassCurrencyOrBonus(const ProductItem& item);
bool IsEquipmentOrBattlePass(const ProductItem& item);

}  // namespace zarn::rewards::CommonRewardsUtils
