#include "shared/protocol/economy/AccountNotifications.h"

#include "shared/battle/rules/Battery.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn {

RECORD(SetAccountBalance, PlayerMessages, "com.holmvik.zarn.messages.billing", 1001,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Currency),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountBalance{currency=<Currency>} <Message>"),
       })

RECORD(SetAccountBalanceLimit, PlayerMessages, "com.holmvik.zarn.messages.billing", 1006,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LimitCurrency),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, NumberLimitCurrency),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountBalanceLimit{limitCurrency=<LimitCurrency>, "
                "numberLimitCurrency=<NumberLimitCurrency>} <Message>"),
       })

RECORD(SetAccountBatteries, PlayerMessages, "com.holmvik.zarn.messages.billing", 1007,
       {
           FIELD(1, Batteries),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountBatteries{batteries=<Batteries>} <Message>"),
       })

RECORD(SetAccountCards, PlayerMessages, "com.holmvik.zarn.messages.billing", 1002,
       {
           FIELD(1, Cards),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountCards{cards=<Cards>} <Message>"),
       })

RECORD(SetAccountScrolls, PlayerMessages, "com.holmvik.zarn.messages.billing", 1003,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Scrolls),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountScrolls{scrolls=<Scrolls>} <Message>"),
       })

RECORD(SetAccountScrollXp, PlayerMessages, "com.holmvik.zarn.messages.billing", 1009,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ScrollId),
           FIELD(3, ScrollXp),
           FIELD(4, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountScrollXp{scrollId=<ScrollId>, scrollXp=<ScrollXp>} <Message>"),
       })

RECORD(SetAccountRating, PlayerMessages, "com.holmvik.zarn.messages.billing", 1005,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Faction),
           FIELD(3, FactionInfo),
           FIELD(4, ServerSequenceNumber),
           DOMAINS(DomainEnum::RATING),
           TEXT("SetAccountRating{faction=<Faction>, factionInfo=<FactionInfo>} <Message>"),
       })

RECORD(SetHeroEnergy, PlayerMessages, "com.holmvik.zarn.messages.billing", 1008,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Energy),
           FIELD(3, EnergyMax),
           FIELD(4, EnergyRegen),
           FIELD(5, RegenDt),
           FIELD(6, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetHeroEnergy{energy=<Energy>, regenDt=<RegenDt>, energyMax=<EnergyMax>, "
                "energyRegen=<EnergyRegen>} <Message>"),
       })

}  // namespace zarn
