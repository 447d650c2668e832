#include "server/game/Adverts.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "server/game/Sales.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/protocol/shop/ShopGroupType.h"

// What the shop has: sales that it always has, as offers without an end, and a few for each day.

namespace zarn::server {
namespace {

constexpr std::string_view kPlacesOfDay[] = {"Day1", "Day2", "Day3", "Day4", "Day5", "Day6"};

using Presets = std::vector<Ref<SalePreset>>;

Presets PresetsOf(const Content& rules, const Text& saleId) {
    Presets presets = rules.All<SalePreset>();
    std::erase_if(presets, [&](const Ref<SalePreset>& preset) { return preset->SaleId != saleId; });
    std::ranges::stable_sort(presets, {}, &SalePreset::Priority);
    return presets;
}

Ref<Offer> MakeOffer(const Content& rules, const Ref<Sale>& sale, DateTime now) {
    const Ref<Offer> offer = New<Offer>();
    offer->Id = sale->Id;
    offer->Sale = sale;
    offer->ClientSaleId = offer->ClientOfferId = sale->ClientSaleId;
    offer->BeginTime = now;
    offer->EndTime = now + Calendar::kDay * 365;
    offer->EndlessOffer = true;
    for (const Ref<SalePreset>& preset : PresetsOf(rules, sale->SaleId)) {
        const auto& data = offer->SalePresetsOfferData.Add(New<SalePresetOfferData>());
        data->SalePreset = preset;
        data->EndTime = offer->EndTime;
        data->EndlessByTime = true;
        data->PurchaseCountLeft = -1;
    }
    return offer;
}

void TellOffers(Player& player) {
    const Ref<OffersUpdateNotification> news = New<OffersUpdateNotification>();
    news->Offers = List<Ref<Offer>>{Present};
    for (const Ref<Sale>& sale : player.Server.Rules.All<Sale>())
        news->Offers.Add(MakeOffer(player.Server.Rules, sale, player.Server.Calendar.Today()));
    player.Tell(news);
}

const AnswerTo<OffersUpdateRequest> kNewOffers([](Player& player, OffersUpdateRequest&) {
    TellOffers(player);
    return New<OffersUpdateAnswer>();
});

const Counter kOffers([](GameServer& server, int, const Wanted& wanted) -> std::optional<OnSale> {
    const Ref<SalePreset> preset = server.Rules.Find<SalePreset>(wanted.SalePresetId);
    const Ref<Sale> sale = server.Rules.Find<Sale>(wanted.OfferId);
    if (!preset || !sale || preset->SaleId != sale->SaleId) return std::nullopt;
    OnSale offered(*preset);
    offered.RewardType = ReactiveRewardTypes::OFFERS_REWARD;
    return offered;
});

// The offers of a day

/// Whatever chance decides in it is decided now, so that the player sees what it is.
Ref<DailyOffer> MakeDaily(GameServer& server, const Account& account, const SalePreset& preset) {
    const Ref<SaleDaily> sale = New<SaleDaily>();
    static_cast<ISale&>(*sale) = preset;
    sale->Id = preset.Id;
    sale->GroupId = static_cast<int>(ShopGroupType::DailyOffers);
    sale->Products = Settle(server, account, *preset.Products);
    const Ref<DailyOffer> daily = New<DailyOffer>();
    daily->Id = preset.Id;
    daily->Sale = sale;
    daily->PurchaseCount = 1;
    return daily;
}

/// Says whether it was time for new ones.
bool RenewDailies(GameServer& server, Account& account) {
    if (account.Sales && server.Calendar.Now() < account.Sales->DailyDt) return false;
    const Ref<AccountSales> sales = New<AccountSales>();
    sales->DailyDt = server.Calendar.Tomorrow();
    for (const std::string_view place : kPlacesOfDay) {
        const Presets presets = PresetsOf(server.Rules, Text(place));
        if (presets.empty()) continue;
        const std::size_t one = server.Chance() % presets.size();
        sales->Dailies.Add(MakeDaily(server, account, *presets[one]));
    }
    account.Sales = sales;
    return true;
}

void TellDailies(Player& player) {
    const Ref<DailyOffersUpdate> news = New<DailyOffersUpdate>();
    news->Sales = player.Account().Sales;
    player.Tell(news);
}

const Feature kShop({
    .Packs = {FeaturePackEffectEnum::Shop, FeaturePackEffectEnum::DailyOffers},
    .OnLogon = [](GameServer& server, Account& account) { RenewDailies(server, account); },
    .OnMainScene = &TellOffers,
});

/// A client whose clock is ahead gets the offers that it knows.
const AnswerTo<DailyOffersRequest> kOffersOfNewDay([](Player& player, DailyOffersRequest&) -> Ref<Message> {
    RenewDailies(player.Server, player.Account());
    TellDailies(player);
    return nullptr;
});

/// Null where the account has none of that id now.
Ref<DailyOffer> FindDaily(GameServer& server, int accountId, int saleId) {
    const Ref<AccountSales>& sales = server.Accounts.Get(accountId).Sales;
    if (!sales || server.Calendar.Now() >= sales->DailyDt) return nullptr;
    const auto found = std::ranges::find(sales->Dailies, saleId, &DailyOffer::Id);
    return found == sales->Dailies.end() ? nullptr : *found;
}

/// It is sold out now.
void EndDaily(GameServer& server, int accountId, int saleId) {
    server.Accounts.Edit(accountId);
    FindDaily(server, accountId, saleId)->PurchaseCount = 0;
    if (Player* const player = server.PlayerOf(accountId)) TellDailies(*player);
}

const Counter kDailies([](GameServer& server, int accountId, const Wanted& wanted) -> std::optional<OnSale> {
    const Ref<DailyOffer> daily = FindDaily(server, accountId, wanted.SaleDailyId);
    if (!daily) return std::nullopt;
    OnSale sale(*daily->Sale);
    sale.IsSoldOut = daily->PurchaseCount == 0;
    sale.OnSold = [&server, accountId, id = daily->Id] { EndDaily(server, accountId, id); };
    return sale;
});

/// There is one a day.
const Advert kWatched(AdsType::DAILY_CHEST, 1, [](Player& player, int saleId) {
    const Ref<DailyOffer> daily = FindDaily(player.Server, player.AccountId, saleId);
    if (!daily || daily->PurchaseCount == 0 || daily->Sale->CostType->Id != Currency::ID_ADS) return false;
    const DateTime next = player.Account().Sales->DailyDt;
    EndDaily(player.Server, player.AccountId, saleId);
    Deliver(player.Server, player.AccountId, OnSale(*daily->Sale),
            fmt::format("advert/{}/{}", next.ToUnixMilliseconds(), saleId));
    PauseAdvert(player, AdsType::DAILY_CHEST, next);
    return true;
});

}  // namespace
}  // namespace zarn::server
