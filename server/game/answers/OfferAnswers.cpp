#include "server/content/Balance.h"
#include "server/game/Cheats.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Rewards.h"
#include "server/game/Sales.h"
#include "server/game/Settling.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

// Offers. Most are what the shop always has. Others come for some days, of which less can be bought; each
// player has days of his own for them, so that nobody meets them all at once, nor on the first day.

namespace zarn::server {
namespace {

using TimedOffer = Balance::ShopRules::TimedOffer;

struct KeptOffer {
    DateTime Begin;
    std::map<int, int> Bought;  // how often, by the ids of the presets
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptOffer, Begin, Bought)

struct KeptOffers {
    static constexpr std::string_view kShelf = "offers";

    DateTime FirstLogon;
    std::map<int, KeptOffer> Timed;  // by the ids of the sales
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptOffers, FirstLogon, Timed)
const GoesWithAccount<KeptOffers> kKeptOffers;

/// Null for what the shop always has.
const TimedOffer* TermsOf(const Content& rules, const Sale& sale) {
    const std::vector<TimedOffer>& offers = rules.Balance().Shop.Offers;
    const auto found = std::ranges::find(offers, sale.Id, &TimedOffer::Sale);
    return found == offers.end() ? nullptr : &*found;
}

bool IsOn(const KeptOffer& state, const TimedOffer& terms, DateTime now, TimeSpan more = {}) {
    return now >= state.Begin && now < state.Begin + Calendar::kDay * terms.Length + more;
}

/// The last time that the offer began for the account, or is going to begin.
KeptOffer StateOf(GameServer& server, int accountId, const Sale& sale, const TimedOffer& terms) {
    const KeptOffers* const kept = server.Kept.Find<KeptOffers>(accountId);
    if (!kept) return {.Begin = server.Calendar.Tomorrow()};
    DateTime begin = kept->FirstLogon + Calendar::kDay * terms.FirstDay;
    const TimeSpan pause = Calendar::kDay * terms.Pause, since = server.Calendar.Now() - begin;
    if (terms.Pause > 0 && since >= pause) begin = begin + pause * (since / pause);
    const auto known = kept->Timed.find(sale.Id);
    // A tester may have begun it at any time.
    const bool isKnown = known != kept->Timed.end() &&
                         (known->second.Begin == begin || IsOn(known->second, terms, server.Calendar.Now()));
    return isKnown ? known->second : KeptOffer{.Begin = begin};
}

int LeftOf(const KeptOffer& state, const TimedOffer& terms, int presetId) {
    const auto bought = state.Bought.find(presetId);
    return std::max(0, terms.MostOfEach - (bought == state.Bought.end() ? 0 : bought->second));
}
bool IsSoldOut(const KeptOffer& state, const TimedOffer& terms, int presetId) {
    int all = 0;
    for (const auto& [id, count] : state.Bought) all += count;
    return LeftOf(state, terms, presetId) == 0 || (terms.MostOfAll > 0 && all >= terms.MostOfAll);
}

Ref<Offer> MakeOffer(const Content& rules, const Ref<Sale>& sale, DateTime begin, int days) {
    const Ref<Offer> offer = New<Offer>();
    offer->Id = sale->Id;
    offer->Sale = sale;
    offer->ClientSaleId = offer->ClientOfferId = sale->ClientSaleId;
    offer->BeginTime = begin;
    offer->EndTime = begin + Calendar::kDay * days;
    for (const Ref<SalePreset>& preset : PresetsOf(rules, sale->SaleId)) {
        const auto& data = offer->SalePresetsOfferData.Add(New<SalePresetOfferData>());
        data->SalePreset = preset;
        data->EndTime = offer->EndTime;
    }
    return offer;
}

/// The shop shows offers in the order in which they have begun: this one for the player's first day. It
/// leaves out what is sold out, and so what has cards of no use to the player.
Ref<Offer> MakeEndless(GameServer& server, int accountId, const Ref<Sale>& sale) {
    const Ref<Offer> offer = MakeOffer(server.Rules, sale, server.Calendar.Today(), 365);
    if (const KeptOffers* const kept = server.Kept.Find<KeptOffers>(accountId))
        offer->BeginTime = kept->FirstLogon;
    offer->EndlessOffer = true;
    const Account& account = server.Accounts.Get(accountId);
    for (const auto& data : offer->SalePresetsOfferData) {
        data->EndlessByTime = true;
        data->PurchaseCountLeft = CanUse(server, account, *data->SalePreset->Products) ? -1 : 0;
    }
    return offer;
}

Ref<Offer> MakeTimed(const GameServer& server, const Ref<Sale>& sale, const KeptOffer& state,
                     const TimedOffer& terms) {
    const Ref<Offer> offer = MakeOffer(server.Rules, sale, state.Begin, terms.Length);
    offer->MaxBuyCount = terms.MostOfAll;
    for (const auto& data : offer->SalePresetsOfferData) {
        data->MaxPurchaseCount = terms.MostOfEach;
        data->PurchaseCountLeft = LeftOf(state, terms, data->SalePreset->Id);
    }
    return offer;
}

void TellOffers(Player& player) {
    GameServer& server = player.Server;
    const Ref<OffersUpdateNotification> news = New<OffersUpdateNotification>();
    news->Offers = List<Ref<Offer>>{Present};
    for (const Ref<Sale>& sale : server.Rules.All<Sale>()) {
        const TimedOffer* const terms = TermsOf(server.Rules, *sale);
        if (!terms) {
            news->Offers.Add(MakeEndless(server, player.AccountId, sale));
        } else if (const KeptOffer state = StateOf(server, player.AccountId, *sale, *terms);
                   IsOn(state, *terms, server.Calendar.Now())) {
            news->Offers.Add(MakeTimed(server, sale, state, *terms));
        }
    }
    player.Tell(news);
}

void CountPurchase(GameServer& server, int accountId, const Sale& sale, const TimedOffer& terms,
                   int presetId) {
    KeptOffer state = StateOf(server, accountId, sale, terms);
    ++state.Bought[presetId];
    server.Kept.Edit<KeptOffers>(accountId).Timed[sale.Id] = std::move(state);
    if (Player* const player = server.PlayerOf(accountId)) TellOffers(*player);
}

const Feature kOffers({
    .OnLogon =
        [](GameServer& server, Account& account) {
            const KeptOffers* const kept = server.Kept.Find<KeptOffers>(account.Id);
            if (!kept || kept->FirstLogon > server.Calendar.Now())  // the date was ahead
                server.Kept.Edit<KeptOffers>(account.Id).FirstLogon = server.Calendar.Now();
        },
    .OnNewDay =
        [](GameServer& server, Account& account) {
            Player* const player = server.PlayerOf(account.Id);
            if (player && player->IsInMainScene) TellOffers(*player);
        },
    .OnMainScene = &TellOffers,
    .OnRewardTaken =
        [](Player& player, const PendingReward& reward) {
            // It may have brought the last cards of their kind that were of use.
            if (reward.Type == ReactiveRewardTypes::OFFERS_REWARD) TellOffers(player);
        },
});

const Cheat kBeginOffer("makeOffer", [](Player& player, const CheatParameters& wish) {
    const Ref<Sale> sale = player.Server.Rules.Find<Sale>(wish.Number("offerId", 0, Cheat::kAnyId));
    if (!sale || !TermsOf(player.Server.Rules, *sale))
        throw ArgumentException("There is no such offer to begin");
    player.Server.Kept.Edit<KeptOffers>(player.AccountId).Timed[sale->Id] = {
        .Begin = player.Server.Calendar.Now()};
    TellOffers(player);
    return "";
});

const AnswerTo<OffersUpdateRequest> kNewOffers([](Player& player, OffersUpdateRequest&) {
    TellOffers(player);
    return New<OffersUpdateAnswer>();
});

const Counter kPresets([](GameServer& server, int accountId, const Wanted& wanted) -> std::optional<OnSale> {
    const Ref<SalePreset> preset = server.Rules.Find<SalePreset>(wanted.SalePresetId);
    const Ref<Sale> sale = server.Rules.Find<Sale>(wanted.OfferId);
    if (!preset || !sale || preset->SaleId != sale->SaleId) return std::nullopt;
    OnSale offered(*preset);
    offered.RewardType = ReactiveRewardTypes::OFFERS_REWARD;
    const TimedOffer* const terms = TermsOf(server.Rules, *sale);
    if (!terms) return offered;
    const KeptOffer state = StateOf(server, accountId, *sale, *terms);
    const TimeSpan more = wanted.IsForMoney ? server.Rules.Balance().Shop.TimeToPay : TimeSpan(0);
    if (!wanted.IsPaid && !IsOn(state, *terms, server.Calendar.Now(), more)) return std::nullopt;
    offered.IsSoldOut = IsSoldOut(state, *terms, preset->Id);
    offered.OnSold = [&server, accountId, sale, terms, id = preset->Id] {
        CountPurchase(server, accountId, *sale, *terms, id);
    };
    return offered;
});

}  // namespace
}  // namespace zarn::server
