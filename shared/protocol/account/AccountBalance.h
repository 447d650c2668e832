#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct CardType;
struct Currency;
enum class CurrencyLimitTypeEnum : int;

/// How much of a currency a player can earn, and has earned, in the current time.
struct AccountLimitCurrency : IObject {
    RECORD_CLASS(AccountLimitCurrency)
    CurrencyLimitTypeEnum LimitType{};
    int LimitCurrency{};
    int CountCurrency{};

    AccountLimitCurrency() = default;
    AccountLimitCurrency(CurrencyLimitTypeEnum limitType, int limitCurrency, int countCurrency)
        : LimitType(limitType), LimitCurrency(limitCurrency), CountCurrency(countCurrency) {}
};

/// The currencies and cards that a player owns.
struct AccountBalance : IObject {
    RECORD_CLASS(AccountBalance)
    Map<Ref<zarn::Currency>, int> Currency;
    Map<Ref<CardType>, int> CardAmounts;
    Map<Ref<zarn::Currency>, Ref<AccountLimitCurrency>> LimitCurrency;

    /// Makes the three present and empty.
    void init() {
        CardAmounts.Clear();
        Currency.Clear();
        LimitCurrency.Clear();
    }
};

}  // namespace zarn
