#pragma once
#include <map>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/shop/GoodsUtils.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn {

class AccountDataSource;

/// How much the player has of each currency: what the account said, and the server's messages since.
class PersistentCurrencyRepository : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    using Amounts = Map<Ref<Currency>, int>;
    using Amount = IReadOnlyReactiveProperty<int>;

    /// How much can be earned in a period.
    struct Limit {
        int Amount;
        CurrencyLimitTypeEnum Type;
    };

    explicit PersistentCurrencyRepository(std::shared_ptr<AccountDataSource> account);

    void Initialize() override;

    // By the ids of the currencies; for reading and observing only.

    ReactiveDictionary<int, int>& CurrencyCollection() { return m_currencyCollection; }
    /// What has been earned towards the limit.
    ReactiveDictionary<int, int>& CurrencyLimitCollection() { return m_currencyLimitCollection; }
    ReactiveDictionary<int, Limit>& CurrencyLimitInfo() { return m_currencyLimitInfo; }

    /// Follows a currency that is shown; any other stays at 0.
    Amount& AmountOf(int currencyId) const { return m_amounts[currencyId]; }
    Amount& SoftCurrency() const { return AmountOf(Currency::ID_SOFT); }
    Amount& HardCurrency() const { return AmountOf(Currency::ID_HARD); }
    Amount& BooksCurrency() const { return AmountOf(Currency::ID_SCROLL_BOOK); }
    Amount& TicketsCurrency() const { return AmountOf(Currency::ID_ARENA_TICKET); }
    Amount& ArenaPointsCurrency() const { return AmountOf(Currency::ID_ARENA_POINTS); }
    Amount& ArenaLightPointsCurrency() const { return AmountOf(Currency::ID_ARENA_POINTS_LIGHT); }
    Amount& ArenaDarkPointsCurrency() const { return AmountOf(Currency::ID_ARENA_POINTS_DARK); }
    Amount& BattlePassPointsCurrency() const { return AmountOf(Currency::ID_BATTLE_PASS_POINT); }
    Amount& CommonTalentsCurrency() const { return AmountOf(Currency::ID_COMMON_RUNES); }
    Amount& RareTalentsCurrency() const { return AmountOf(Currency::ID_RARE_RUNES); }
    Amount& EpicTalentsCurrency() const { return AmountOf(Currency::ID_EPIC_RUNES); }
    Amount& VprLightPointsCurrency() const { return AmountOf(Currency::VPR_LIGHT); }
    Amount& VprDarkPointsCurrency() const { return AmountOf(Currency::VPR_DARK); }

    // Where the counters on the screen begin to roll from; they reset it when they have arrived.

    int PreviousSoftCurrencyValue() const { return m_previousSoft; }
    int PreviousHardCurrencyValue() const { return m_previousHard; }
    void ResetPreviousSoftCurrencyValue() { m_previousSoft = SoftCurrency().Value(); }
    void ResetPreviousHardCurrencyValue() { m_previousHard = HardCurrency().Value(); }

    // Currencies that are not named stay as they are.

    void SetAccountCurrency(const Amounts& amounts);
    /// Only currencies that had a limit at the login can get a new one.
    void SetLimitCurrency(const Amounts& counts, const Amounts& limits);

    /// A currency that cannot be spent is logged and is never enough.
    bool CheckCurrencyBalance(const Currency& costType, int costValue, int amount = 1) const;
    /// What costs real money is a matter of the store.
    bool IsEnoughCurrency(const PricedGoods auto& goods, bool isRealPurchaseEnabled, int amount = 1) const {
        return GoodsUtils::IsFree(goods) ||
               (GoodsUtils::IsForNativePurchase(goods) && isRealPurchaseEnabled) ||
               GoodsUtils::IsPureRealProduct(goods) ||
               CheckCurrencyBalance(*goods.CostType, goods.CostValue, amount);
    }

 private:
    void OnAccountReady();
    void Store(const Amounts& amounts);
    void Publish();
    void ForgetSession();

    const std::shared_ptr<AccountDataSource> m_account;
    ReactiveDictionary<int, int> m_currencyCollection, m_currencyLimitCollection;
    ReactiveDictionary<int, Limit> m_currencyLimitInfo;
    mutable std::map<int, ReactiveProperty<int>> m_amounts;
    int m_previousSoft = 0, m_previousHard = 0;
};

}  // namespace zarn
