#include "server/game/CurrencyLimits.h"

#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "server/game/Sums.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::server {
namespace {

constexpr int kPoints = Currency::ID_BATTLE_PASS_POINT;

int PointsIn(const PendingReward& reward) { return reward.Brings ? AmountIn(*reward.Brings, kPoints) : 0; }

}  // namespace

void RenewLimits(GameServer& server, Account& account) {
    server.Calendar.CorrectEndOfDay(account.NextDate);
    const bool isNewDay = account.NextDate <= server.Calendar.Now();
    if (isNewDay) account.NextDate = server.Calendar.Tomorrow();
    for (const Ref<Currency>& currency : server.Rules.All<Currency>()) {
        const Ref<AccountLimitCurrency> old = account.Balance->LimitCurrency.GetOr(currency, nullptr);
        if (currency->LimitType != CurrencyLimitTypeEnum::DAY || (old && !isNewDay)) continue;
        account.Balance->LimitCurrency.Set(
            currency, New<AccountLimitCurrency>(currency->LimitType, currency->LimitNumber, 0));
        if (old && old->CountCurrency > 0) server.Tell(account.Id, New<SetAccountBalanceLimit>(currency, 0));
    }
}

void LimitPoints(GameServer& server, Account& account, Products& products) {
    RenewLimits(server, account);
    const Ref<Currency> points = server.Rules.Find<Currency>(kPoints);
    for (const Ref<ProductItem>& item : products.ProductItems) {
        if (item->Type != ProductItemTypeEnum::CURRENCY || item->TypeId != kPoints) continue;
        AccountLimitCurrency& limit = *account.Balance->LimitCurrency[points];
        item->Amount = std::clamp(limit.LimitCurrency - limit.CountCurrency, 0, item->Amount);
        limit.CountCurrency += item->Amount;
    }
    for (int i = products.ProductItems.Count() - 1; i >= 0; --i) {
        if (products.ProductItems[i]->Amount == 0) products.ProductItems.RemoveAt(i);
    }
}

Map<Ref<Currency>, Ref<AccountLimitCurrency>> LimitsAsSeen(GameServer& server, const Account& account) {
    Map<Ref<Currency>, Ref<AccountLimitCurrency>> limits{Present};
    for (const auto& [currency, limit] : account.Balance->LimitCurrency)
        limits.Set(currency, New<AccountLimitCurrency>(*limit));
    const Ref<Currency> points = server.Rules.Find<Currency>(kPoints);
    const KeptRewards* const rewards = server.Kept.Find<KeptRewards>(account.Id);
    for (const PendingReward& reward : rewards ? rewards->Items : std::vector<PendingReward>()) {
        if (reward.IsResultOfBattle() && reward.Made >= server.Calendar.Today())
            limits[points]->CountCurrency -= PointsIn(reward);
    }
    return limits;
}

void TellLimits(Player& player, const PendingReward& result) {
    RenewLimits(player.Server, player.Account());
    for (const auto& [currency, limit] : LimitsAsSeen(player.Server, player.Account())) {
        player.Tell(New<SetAccountBalanceLimit>(currency, limit->CountCurrency));
        if (currency->Id == kPoints && PointsIn(result) > 0 && limit->CountCurrency >= limit->LimitCurrency)
            player.Tell(New<CurrencyLimitNotification>(int{kPoints}));
    }
}

}  // namespace zarn::server
