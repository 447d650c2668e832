#include "client/meta/rewards/CommonRewardsUtils.h"

#include <array>

#include "client/data/ParamNames.h"
#include "client/data/account/CurrencyIconsConfig.h"
#include "client/meta/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::rewards {
namespace {

using enum LocalizationStringIds;

/// Of common, rare and epic things; others have none.
using TextsByRarity = std::array<LocalizationStringIds, 3>;

LocalizationStringIds Choose(const TextsByRarity& texts, std::optional<RarityEnum> rarity) {
    const auto place = static_cast<std::size_t>(rarity.value_or(RarityEnum{})) - 1;
    return place < texts.size() ? texts[place] : kNoTextId;
}

const Map<CardTypeEnum, TextsByRarity> kSubtitles{
    {CardTypeEnum::UNIT, {COMMON_UNIT, RARE_UNIT, EPIC_UNIT}},
    {CardTypeEnum::BUILDING, {COMMON_BUILDING, RARE_BUILDING, EPIC_BUILDING}},
    {CardTypeEnum::HERO, {COMMON_HERO, RARE_HERO, EPIC_HERO}},
    {CardTypeEnum::SCROLL, {COMMON_SCROLL, RARE_SCROLL, EPIC_SCROLL}},
};

LocalizationStringIds GetSubtitleId(CardTypeEnum type, std::optional<RarityEnum> rarity) {
    const TextsByRarity* texts = kSubtitles.Find(type);
    return texts ? Choose(*texts, rarity) : kNoTextId;
}

LocalizationStringIds GetRewardDescriptionId(ProductItemTypeEnum type, const RewardItemData& data) {
    switch (type) {
        case ProductItemTypeEnum::CURRENCY:
            return RESOURCES;
        case ProductItemTypeEnum::CARD:
            return data.CardType ? GetSubtitleId(*data.CardType, data.Rarity) : kNoTextId;
        case ProductItemTypeEnum::EQUIPMENT:
            return Choose({COMMON_ITEM, RARE_ITEM, EPIC_ITEM}, data.Rarity);
        case ProductItemTypeEnum::SCROLL:
            return GetSubtitleId(CardTypeEnum::SCROLL, data.Rarity);
        case ProductItemTypeEnum::BATTERY:
            return ENERGY_FIALS;
        case ProductItemTypeEnum::AVATAR_ELEMENT:
            return data.IsAvatarImage ? AVATAR : BORDER;
        case ProductItemTypeEnum::FEATURE_PACK:
            return BONUS;
        default:
            return kNoTextId;
    }
}

std::string TextOf(LocalizationStringIds id) { return id == kNoTextId ? "" : Localized(id); }

}  // namespace

std::string CommonRewardsUtils::GetPrefixForChestReward(const ProductItem& item) {
    switch (item.Type) {
        case ProductItemTypeEnum::CURRENCY:
            return GetPrefixForCurrency(item.TypeId);
        case ProductItemTypeEnum::CARD:
            return "<sprite name=icon_cards>";
        case ProductItemTypeEnum::SCROLL:
            return "<sprite name=icon_scrolls>";
        case ProductItemTypeEnum::BATTERY:
            return "<sprite name=icon_battery>";
        case ProductItemTypeEnum::EQUIPMENT:
        case ProductItemTypeEnum::AVATAR_ELEMENT:
        case ProductItemTypeEnum::FEATURE_PACK:
        case ProductItemTypeEnum::CHEST:
        case ProductItemTypeEnum::UNIVERSAL_REWARD:
            return "";
    }
    HVLogger::Error("Could not find icon for item", {{CEParamNameS::ProductItem, item.Type}});
    return "";
}

std::string CommonRewardsUtils::GetPrefixForCurrency(int currencyId) {
    const auto currency = CurrencyIconsConfig::Of(currencyId);
    if (currency && currency->Prefix) return *currency->Prefix;
    HVLogger::Error("Could not find icon for currency", {{CEParamNameI::CurrencyId, currencyId}});
    return "";
}

std::string CommonRewardsUtils::GetSubtitle(CardTypeEnum type, std::optional<RarityEnum> rarity) {
    return TextOf(GetSubtitleId(type, rarity));
}

std::string CommonRewardsUtils::GetRewardDescription(ProductItemTypeEnum type, const RewardItemData& data) {
    return TextOf(GetRewardDescriptionId(type, data));
}

bool CommonRewardsUtils::IsBattlePassCurrencyOrBonus(const ProductItem& item) {
    return (item.Type == ProductItemTypeEnum::CURRENCY && item.TypeId == Currency::ID_PREMIUM_BATTLE_PASS) ||
           (item.Type == ProductItemTypeEnum::FEATURE_PACK &&
            item.TypeId == Currency::ID_PREMIUM_BATTLE_PASS_BONUS);
}

bool CommonRewardsUtils::IsEquipmentOrBattlePass(const ProductItem& item) {
    return item.Type == ProductItemTypeEnum::EQUIPMENT || IsBattlePassCurrencyOrBonus(item);
}

}  // namespace zarn::rewards
