/*
 * Supplies the sales and offers that a preview shows. Offers come from JSON text and go through
 * OfferJsonParser, wherever the text was kept. Sale presets are either decoded from a resource or
 * made up from the goods of the shop.
 */
#include "client/data/tools/OfferPreviewData.h"

#include <nlohmann/json.hpp>

#include "client/app/utils/SerializationHelpers.h"
#include "core/text/ConvertUtils.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn {
namespace {

using nlohmann::json;

// A key that is absent gives the default, but one with a value of the wrong type makes value()
// throw.
SalePresetsOfferData ReadPreset(const json& preset) {
    return {.Id = preset.value("id", 0), .Duration = preset.value("duration", 0)};
}

OfferJsonEntry ReadOffer(const json& offer) {
    OfferJsonEntry entry{.Id = offer.value("id", 0),
                         .Key = offer.value("key", ""),
                         .IsOn = offer.value("isOn", false),
                         .ClientOfferId = offer.value("clientOfferId", "")};
    // An offer without this key simply has no presets.
    for (const json& preset : offer.value("salePresetOfferData", json::array()))
        entry.SalePresetOfferData.push_back(ReadPreset(preset));
    return entry;
}

}  // namespace

OfferJson OfferJsonParser::Parse(std::string_view text) {
    OfferJson offers;
    for (const json& offer : json::parse(text).at("List")) offers.List.push_back(ReadOffer(offer));
    return offers;
}

Task<List<Ref<SalePreset>>> HVSalePresetsProvider::GetSalePresetsAsync(CancellationToken token) const {
    const std::string bytes = co_await m_resource.GetAsBytesAsync(std::move(token));
    HolmvikByteBuffer buffer(ConvertUtils::BytesOf(bytes));
    // The resource holds a whole SalePresetDictionary, of which only the list is handed on.
    co_return SerializationHelpers::DeserializeObject<SalePresetDictionary>(buffer)->SalePresets;
}

Task<List<Ref<SalePreset>>> MockSalePresetsProvider::GetSalePresetsAsync(CancellationToken) const {
    struct Price {
        int CurrencyId, Value;
    };
    // The length of this table limits how many presets are made.
    constexpr Price kPrices[] = {
        {Currency::ID_HARD, 100}, {Currency::ID_SOFT, 100}, {Currency::ID_HARD, 100}};
    List<Ref<SalePreset>> presets{Present};
    for (const Price& price : kPrices) {
        // The count of presets made so far is also the position of the next good. With two goods,
        // the third round has the index 2 and stops.
        const int index = presets.Count();
        if (index >= m_shop->Goods().Count()) break;
        const Ref<Goods>& goods = m_shop->Goods()[index];
        const Ref<SalePreset> preset = presets.Add(New<SalePreset>());
        // Ids start at 1, so the good at index 0 becomes preset 1.
        preset->Id = preset->Name = index + 1;
        preset->Goods = goods;
        // Reads the good's Products, which must therefore be set.
        preset->Products = New<Products>(goods->Products->ProductItems);
        preset->CostType = New<Currency>();
        preset->CostType->Id = price.CurrencyId;
        preset->CostValue = price.Value;
    }
    co_return presets;
}

Task<OfferJson> HVOfferJsonProvider::GetOfferJsonAsync(CancellationToken token) const {
    co_return OfferJsonParser::Parse(co_await m_resource.GetAsRawString(std::move(token)));
}

}  // namespace zarn
