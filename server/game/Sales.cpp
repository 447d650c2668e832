#include "server/game/Sales.h"

#include "server/game/GameServer.h"
#include "server/game/Registry.h"
#include "server/game/Rewards.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::server {
namespace {

Registry<Counter::Finder>& Counters() {
    static Registry<Counter::Finder> counters;
    return counters;
}

/// The offer in which the account has bought the preset; nothing where there is none.
std::optional<OnSale> FindInOffers(GameServer& server, int accountId, const SalePreset& preset) {
    for (const Ref<Sale>& offer : server.Rules.All<Sale>()) {
        if (offer->SaleId != preset.SaleId) continue;
        const Wanted wanted{
            .SalePresetId = preset.Id, .OfferId = offer->Id, .IsForMoney = true, .IsPaid = true};
        if (std::optional<OnSale> sale = FindSale(server, accountId, wanted)) return sale;
    }
    return std::nullopt;
}

/// What the phone's store sells under that name. An offer counts what is sold in it, so it comes first.
std::optional<OnSale> FindBySku(GameServer& server, int accountId, const Text& sku) {
    for (const Ref<Goods>& goods : server.Rules.All<Goods>()) {
        if (goods->Sku == sku)
            return FindSale(server, accountId, {.GoodsId = goods->Id, .IsForMoney = true, .IsPaid = true});
    }
    std::optional<OnSale> ended;
    for (const Ref<SalePreset>& preset : server.Rules.All<SalePreset>()) {
        if (preset->Sku != sku) continue;
        if (std::optional<OnSale> sale = FindInOffers(server, accountId, *preset)) return sale;
        if (!ended) ended = OnSale(*preset);
    }
    return ended;
}

/// Whether the id is that of something else than what the store sells under that name.
template <class T>
bool IsOther(const Content& rules, int id, const Text& sku) {
    const Ref<T> terms = rules.Find<T>(id);
    return terms && terms->Sku != sku;
}

}  // namespace

std::vector<Ref<SalePreset>> PresetsOf(const Content& rules, const Text& saleId) {
    std::vector<Ref<SalePreset>> presets = rules.All<SalePreset>();
    std::erase_if(presets, [&](const Ref<SalePreset>& preset) { return preset->SaleId != saleId; });
    std::ranges::stable_sort(presets, {}, &SalePreset::Priority);
    return presets;
}

Counter::Counter(Finder find, std::source_location place) { Counters().Add(std::move(find), place); }

std::optional<OnSale> FindSale(GameServer& server, int accountId, const Wanted& wanted) {
    for (const Counter::Finder& find : Counters().All()) {
        if (std::optional<OnSale> sale = find(server, accountId, wanted)) return sale;
    }
    return std::nullopt;
}

std::optional<OnSale> FindSaleToPay(GameServer& server, int accountId, Wanted wanted, const Text& sku) {
    wanted.IsForMoney = true;
    std::optional<OnSale> sale = FindSale(server, accountId, wanted);
    const bool isForSale = sale && !sku.IsEmpty() && sale->Sku == sku && !sale->IsSoldOut;
    return isForSale ? sale : std::nullopt;
}

std::optional<OnSale> FindSaleForMoney(GameServer& server, int accountId, Wanted wanted, const Text& sku) {
    const Content& rules = server.Rules;
    // An offer of the day has the id of its preset.
    const bool isForOther = IsOther<Goods>(rules, wanted.GoodsId, sku) ||
                            IsOther<SalePreset>(rules, wanted.SalePresetId, sku) ||
                            IsOther<SalePreset>(rules, wanted.SaleDailyId, sku);
    if (sku.IsEmpty() || isForOther) return std::nullopt;
    wanted.IsForMoney = wanted.IsPaid = true;
    std::optional<OnSale> sale = FindSale(server, accountId, wanted);
    if (!sale || sale->Sku != sku) sale = FindBySku(server, accountId, sku);
    return sale && !sale->IsSoldOut ? sale : std::nullopt;
}

void Deliver(GameServer& server, int accountId, const OnSale& sale, const std::string& reason, int amount) {
    Products all;
    for (const Ref<ProductItem>& item : sale.Products->ProductItems)
        all.ProductItems.Add(New<ProductItem>(item->Type, item->TypeId, item->Amount * amount));
    PromiseProducts(server, accountId, all, sale.RewardType, reason);
    if (sale.OnSold) sale.OnSold();
}

}  // namespace zarn::server
