#pragma once
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/texts/TextOrId.h"
#include "platform/values/Enum.h"

namespace zarn {

class DataFields;

/// What something is paid with, or what a price is about.
ENUM(CostCurrencyType, Gold, Crystals, Cards, Books, Experience, BattlePassPoint, Free, League, Real, Runes)

/// All that the client has to know of a currency, but for what the rules say of it.
struct CurrencyIconsConfigData {
    int CurrencyId = 0;
    /// The sprites of its card: of some, and of much.
    std::vector<std::string> SpritesList;
    /// Stands before an amount that the player gets. None where it is no such reward.
    std::optional<std::string> Prefix;
    /// Among the rewards of a chest: the lowest comes first.
    int Place = std::numeric_limits<int>::max();

    /// What a price in it is. None where nothing can be had for it.
    std::optional<CostCurrencyType> CostType;
    /// Beside a price: in a text, in the shop's texts and on a button. Empty for none.
    std::string Icon, ShopIcon, ButtonIcon;

    /// Whether screens follow how much the player has, and whether he can spend it.
    bool IsShown = false, IsSpendable = false;
    /// Tells that there is not enough.
    LocalizationStringIds NotEnough = kNoTextId;

    void DataParts(DataFields& data);
};

/// A row for each currency, in the order in which screens hear of changes. Whoever adds a currency adds its
/// row to the file of that name.
struct CurrencyIconsConfig {
    static constexpr const char* NAME = "CurrencyIconsConfig";

    std::vector<CurrencyIconsConfigData> Datas;

    static std::shared_ptr<const CurrencyIconsConfig> Current();
    /// Null for a currency without a row.
    static std::shared_ptr<const CurrencyIconsConfigData> Of(int currencyId);
    /// The first one in which prices are so; null for none.
    static std::shared_ptr<const CurrencyIconsConfigData> Of(CostCurrencyType costType);
    void DataParts(DataFields& data);
};

}  // namespace zarn
