/*
 * Loads the table of currencies from the built-in resources and finds rows by currency id or by
 * kind of price. Each lookup fetches the table through Current, which throws if the asset is
 * missing, whereas a missing row only gives null.
 */
#include "client/data/account/CurrencyIconsConfig.h"

#include "client/app/ParamNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVException.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

// The member pointer serves as the projection for the search, so one function handles both keys. A
// row without a CostType never matches, since an empty optional is unequal to any value.
std::shared_ptr<const CurrencyIconsConfigData> RowWith(auto member, const auto& value) {
    const std::shared_ptr<const CurrencyIconsConfig> table = CurrencyIconsConfig::Current();
    const auto row = std::ranges::find(table->Datas, value, member);
    if (row == table->Datas.end()) return nullptr;
    // Points at the row but shares ownership of the whole table, so the row stays valid for as
    // long as the caller holds it.
    return {table, &*row};
}

}  // namespace

void CurrencyIconsConfigData::DataParts(DataFields& data) {
    data("CurrencyId", CurrencyId);
    data("SpritesList", SpritesList);
    data("Prefix", Prefix);
    data("Place", Place);
    data("CostType", CostType);
    data("Icon", Icon);
    // Icon has to be read before this, as it stands in for a shop or button icon that the data
    // leaves out.
    ShopIcon = data.Get<std::string>("ShopIcon").value_or(Icon);
    ButtonIcon = data.Get<std::string>("ButtonIcon").value_or(Icon);
    data("IsShown", IsShown);
    data("IsSpendable", IsSpendable);
    data("NotEnough", NotEnough);
}

std::shared_ptr<const CurrencyIconsConfig> CurrencyIconsConfig::Current() {
    if (auto rows = BuiltInResources::Current().Load<CurrencyIconsConfig>(NAME)) return rows;
    throw HVException("Settings are missing", {{CEParamNameS::AssetName, NAME}});
}

std::shared_ptr<const CurrencyIconsConfigData> CurrencyIconsConfig::Of(int currencyId) {
    return RowWith(&CurrencyIconsConfigData::CurrencyId, currencyId);
}

std::shared_ptr<const CurrencyIconsConfigData> CurrencyIconsConfig::Of(CostCurrencyType costType) {
    return RowWith(&CurrencyIconsConfigData::CostType, costType);
}

void CurrencyIconsConfig::DataParts(DataFields& data) { data("Datas", Datas); }

}  // namespace zarn
