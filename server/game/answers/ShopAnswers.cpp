#include "server/content/Balance.h"
#include "server/game/Adverts.h"
#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "server/game/Sales.h"
#include "server/game/Settling.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/protocol/shop/ShopGroupType.h"

// What the shop has for a day.

namespace zarn::server {
namespace {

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

/// One of those for a place. Nobody is to pay for what is of no use to him, so chance has several tries. Null
/// where it finds nothing.
Ref<DailyOffer> DrawDaily(GameServer& server, const Account& account,
                          const std::vector<Ref<SalePreset>>& presets) {
    constexpr int kTries = 20;
    for (int i = 0; i < kTries && !presets.empty(); ++i) {
        const auto daily = MakeDaily(server, account, *presets[server.Chance() % presets.size()]);
        if (CanUse(server, account, *daily->Sale->Products)) return daily;
    }
    return nullptr;
}

/// Nobody is to pay for what has left the rules since.
void RemoveEmpty(List<Ref<DailyOffer>>& dailies) {
    for (int i = dailies.Count() - 1; i >= 0; --i) {
        if (dailies[i]->Sale->Products->ProductItems.IsEmpty()) dailies.RemoveAt(i);
    }
}

/// Says whether it was time for new ones.
bool RenewDailies(GameServer& server, Account& account) {
    if (account.Sales) {
        server.Calendar.CorrectEndOfDay(account.Sales->DailyDt);
        RemoveEmpty(account.Sales->Dailies);
    }
    if (account.Sales && server.Calendar.Now() < account.Sales->DailyDt) return false;
    const Ref<AccountSales> sales = New<AccountSales>();
    sales->DailyDt = server.Calendar.Tomorrow();
    for (const std::string& place : server.Rules.Balance().Shop.PlacesOfDay) {
        const auto daily = DrawDaily(server, account, PresetsOf(server.Rules, Text(place)));
        if (daily) sales->Dailies.Add(daily);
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
    .OnNewDay = [](GameServer& server, Account& account) { RenewDailies(server, account); },
});

/// A client whose clock is ahead gets the offers that it knows.
const AnswerTo<DailyOffersRequest> kOffersOfNewDay([](Player& player, DailyOffersRequest&) -> Ref<Message> {
    RenewDailies(player.Server, player.Account());
    TellDailies(player);
    return nullptr;
});

const Cheat kEndDailies("updateOffersTime", [](Player& player, const CheatParameters& wish) {
    if (!player.Account().Sales) throw ArgumentException("The account has no offers of the day");
    player.Account().Sales->DailyDt = player.Server.Calendar.Now() + wish.Time();
    TellDailies(player);
    return "";
});

/// Null where the account has none of that id.
Ref<DailyOffer> FindDaily(GameServer& server, int accountId, int saleId) {
    const Ref<AccountSales>& sales = server.Accounts.Get(accountId).Sales;
    if (!sales) return nullptr;
    const auto found = std::ranges::find(sales->Dailies, saleId, &DailyOffer::Id);
    return found == sales->Dailies.end() ? nullptr : *found;
}

/// It is sold out now.
void EndDaily(GameServer& server, int accountId, int saleId) {
    server.Accounts.Edit(accountId);  // or the change would not be kept
    FindDaily(server, accountId, saleId)->PurchaseCount = 0;
    if (Player* const player = server.PlayerOf(accountId)) TellDailies(*player);
}

const Counter kDailies([](GameServer& server, int accountId, const Wanted& wanted) -> std::optional<OnSale> {
    // Whoever presses at midnight still sees them.
    constexpr TimeSpan kGrace = std::chrono::seconds(5);
    const Ref<DailyOffer> daily = FindDaily(server, accountId, wanted.SaleDailyId);
    if (!daily || server.Calendar.Now() - kGrace >= server.Accounts.Get(accountId).Sales->DailyDt)
        return std::nullopt;
    OnSale sale(*daily->Sale);
    sale.IsSoldOut = daily->PurchaseCount == 0;
    sale.OnSold = [&server, accountId, id = daily->Id] { EndDaily(server, accountId, id); };
    return sale;
});

/// There is one a day, which may have ended while the player was watching.
const Advert kWatched(AdsType::DAILY_CHEST, [](Player& player, int saleId) {
    const Ref<DailyOffer> daily = FindDaily(player.Server, player.AccountId, saleId);
    if (!daily || daily->PurchaseCount == 0 || daily->Sale->CostType->Id != Currency::ID_ADS) return false;
    const DateTime next = player.Account().Sales->DailyDt;
    EndDaily(player.Server, player.AccountId, saleId);
    Deliver(player.Server, player.AccountId, OnSale(*daily->Sale),
            fmt::format("advert/{}/{}", player.Server.Calendar.Now().Ticks, saleId));
    PauseAdvert(player, AdsType::DAILY_CHEST, next);
    return true;
});

}  // namespace
}  // namespace zarn::server
