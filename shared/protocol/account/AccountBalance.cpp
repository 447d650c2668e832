#include "shared/protocol/account/AccountBalance.h"

#include "shared/protocol/economy/Currency.h"

namespace zarn {

RECORD(AccountLimitCurrency, PlayerMessages, "com.holmvik.zarn.entities.account", 8005,
       {
           FIELD(1, CountCurrency),
           FIELD(2, LimitCurrency),
           FIELD(3, LimitType),
           TEXT("AccountLimitCurrency{limitType=<LimitType:enum>, countCurrency=<CountCurrency>, "
                "limitCurrency=<LimitCurrency>}"),
       })

RECORD(AccountBalance, PlayerMessages, "com.holmvik.zarn.entities.account", 8001,
       {
           FIELD(1, CardAmounts),
           FIELD(2, Currency),
           FIELD(3, LimitCurrency),
           TEXT("AccountBalance{currency=<Currency:id>, cardAmounts=<CardAmounts:id>, "
                "limitCurrency=<LimitCurrency:id>}"),
       })

}  // namespace zarn
