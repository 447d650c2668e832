#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

// What the server tells of an account while the player is connected. The maps hold new amounts; what they do
// not name stays as it was.

namespace zarn::inline battle {
struct Battery;
struct ScrollType;
}  // namespace zarn::inline battle

namespace zarn {

struct AccountFactionInfo;
struct CardType;
struct Currency;

struct SetAccountBalance : OutgoingMessage {
    RECORD_CLASS(SetAccountBalance)
    Map<Ref<zarn::Currency>, int> Currency{Present};

    SetAccountBalance() = default;
    explicit SetAccountBalance(Map<Ref<zarn::Currency>, int> amounts) : Currency(std::move(amounts)) {}
    SetAccountBalance(Ref<zarn::Currency> currency, int amount) : Currency({{std::move(currency), amount}}) {}
};

struct SetAccountBalanceLimit : OutgoingMessage {
    RECORD_CLASS(SetAccountBalanceLimit)
    Map<Ref<Currency>, int> LimitCurrency{Present};        // how much the player has earned
    Map<Ref<Currency>, int> NumberLimitCurrency{Present};  // how much the player can earn

    SetAccountBalanceLimit() = default;
    /// Leaves the limits absent.
    explicit SetAccountBalanceLimit(Map<Ref<Currency>, int> earned)
        : LimitCurrency(std::move(earned)), NumberLimitCurrency() {}
    SetAccountBalanceLimit(Ref<Currency> currency, int earned)
        : LimitCurrency({{std::move(currency), earned}}) {}
};

struct SetAccountBatteries : OutgoingMessage {
    RECORD_CLASS(SetAccountBatteries)
    Map<Ref<Battery>, int> Batteries{Present};

    SetAccountBatteries() = default;
    explicit SetAccountBatteries(Map<Ref<Battery>, int> amounts) : Batteries(std::move(amounts)) {}
    SetAccountBatteries(Ref<Battery> battery, int amount) : Batteries({{std::move(battery), amount}}) {}
};

struct SetAccountCards : OutgoingMessage {
    RECORD_CLASS(SetAccountCards)
    Map<Ref<CardType>, int> Cards{Present};
};

struct SetAccountScrolls : OutgoingMessage {
    RECORD_CLASS(SetAccountScrolls)
    Map<Ref<ScrollType>, int> Scrolls;

    SetAccountScrolls() = default;
    explicit SetAccountScrolls(Map<Ref<ScrollType>, int> scrolls) : Scrolls(std::move(scrolls)) {}
};

struct SetAccountScrollXp : OutgoingMessage {
    RECORD_CLASS(SetAccountScrollXp)
    int ScrollId{};
    int ScrollXp{};
};

/// Where the player stands in one faction's ladder.
struct SetAccountRating : OutgoingMessage {
    RECORD_CLASS(SetAccountRating)
    FactionEnum Faction{};
    Ref<AccountFactionInfo> FactionInfo;

    SetAccountRating() = default;
    SetAccountRating(FactionEnum faction, Ref<AccountFactionInfo> factionInfo)
        : Faction(faction), FactionInfo(std::move(factionInfo)) {}
};

struct SetHeroEnergy : OutgoingMessage {
    RECORD_CLASS(SetHeroEnergy)
    int Energy{};
    int EnergyMax{};
    int EnergyRegen{};
    DateTime RegenDt;
};

}  // namespace zarn
