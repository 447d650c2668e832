#include "server/game/Purse.h"

#include "server/game/Chests.h"
#include "server/game/GameServer.h"
#include "server/game/Quests.h"
#include "server/game/Settling.h"
#include "server/game/Sums.h"
#include "server/game/account/Packs.h"
#include "shared/battle/rules/Battery.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/BillingMessages.h"

namespace zarn::server {
namespace {

using Type = ProductItemTypeEnum;

/// The amounts of that type that an account has, by entities; calls the function with the map. False where
/// the account has one of each at most.
template <class Function>
bool WithAmounts(auto& account, Type type, const Function& function) {
    switch (type) {
        case Type::CURRENCY:
            return function(account.Balance->Currency), true;
        case Type::CARD:
            return function(account.Balance->CardAmounts), true;
        case Type::EQUIPMENT:
            return function(account.Equipment->Equipments), true;
        case Type::SCROLL:
            return function(account.Scrolls->ScrollAmount), true;
        case Type::BATTERY:
            return function(account.Heroes->Batteries), true;
        default:
            return false;
    }
}

template <class T>
Ref<T> RuleOf(const Content& rules, const ProductItem& item) {
    Ref<T> rule = rules.Find<T>(item.TypeId);
    if (!rule) throw ArgumentException(fmt::format("There is no {} {}", T::Record.Name, item.TypeId));
    return rule;
}

/// What an account has, in a message with the new amounts of what has changed.
template <class T>
Map<Ref<T>, int> ChangedAmounts(const Content& rules, const Products& changed, Type type,
                                const Map<Ref<T>, int>& amounts) {
    Map<Ref<T>, int> named{Present};
    for (const Ref<ProductItem>& item : changed.ProductItems) {
        if (item->Type != type) continue;
        const Ref<T> good = RuleOf<T>(rules, *item);
        const int* const amount = amounts.Find(good);
        named.Add(good, amount ? *amount : 0);
    }
    return named;
}

}  // namespace

int Purse::Amount(Type type, int typeId) const {
    int amount = 0;
    WithAmounts(m_server.Accounts.Get(m_accountId), type, [&](const auto& amounts) {
        for (const auto& [good, owned] : amounts) {
            if (good->Id == typeId) amount = owned;
        }
    });
    return amount;
}

int Purse::Amount(int currencyId) const { return Amount(Type::CURRENCY, currencyId); }

bool Purse::Pay(const Products& price, std::string_view reason) {
    const Products sums = Summed(price);
    for (const Ref<ProductItem>& item : sums.ProductItems) {
        if (item->Amount < 0) throw ArgumentException("A price is below zero");
        if (Amount(item->Type, item->TypeId) < item->Amount) return false;
    }
    for (const Ref<ProductItem>& item : sums.ProductItems)
        Change(ProductItem(item->Type, item->TypeId, -item->Amount), reason);
    TellAmounts(sums);
    for (const Ref<ProductItem>& item : sums.ProductItems) {
        if (item->Type == Type::CURRENCY && item->Amount > 0)
            AdvanceQuests(m_server, m_accountId,
                          {QuestConditionEnum::SPEND_CURRENCY, item->TypeId, item->Amount});
    }
    return true;
}

bool Purse::Pay(int currencyId, int amount, std::string_view reason) {
    return Pay(Products({New<ProductItem>(Type::CURRENCY, currencyId, amount)}), reason);
}

std::string Purse::ClaimOf(std::string_view reason) const {
    return fmt::format("{}/{}", m_accountId, reason);
}

bool Purse::HasGranted(std::string_view reason) const { return m_server.Kept.IsClaimed(ClaimOf(reason)); }

bool Purse::Grant(const Products& products, std::string_view reason) {
    if (!m_server.Kept.Claim(ClaimOf(reason))) return false;
    const Ref<Products> settled = Settle(m_server, m_server.Accounts.Get(m_accountId), products);
    Products owned;
    for (const Ref<ProductItem>& item : settled->ProductItems) {
        if (item->Type == Type::CHEST) {
            for (int i = 0; i < item->Amount; ++i)
                PromiseChest(m_server, m_accountId, *RuleOf<ChestType>(m_server.Rules, *item),
                             fmt::format("{}/chest{}.{}", reason, item->TypeId, i));
        } else {
            Change(*item, reason);
            owned.ProductItems.Add(item);
        }
    }
    TellAmounts(Summed(owned));
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnGrant) feature.OnGrant(m_server, m_accountId, owned);
    }
    return true;
}

bool Purse::Grant(int currencyId, int amount, std::string_view reason) {
    return Grant(Products({New<ProductItem>(Type::CURRENCY, currencyId, amount)}), reason);
}

void Purse::Change(const ProductItem& item, std::string_view reason) {
    Account& account = m_server.Accounts.Edit(m_accountId);
    const Content& rules = m_server.Rules;
    const bool isCounted = WithAmounts(account, item.Type, [&]<class T>(Map<Ref<T>, int>& amounts) {
        const Ref<T> good = RuleOf<T>(rules, item);
        if (!amounts.IsPresent()) amounts.Clear();
        const int* const before = amounts.Find(good);
        const std::int64_t after = std::int64_t{before ? *before : 0} + item.Amount;
        if (after < 0) throw ArgumentException("The account has less than that");
        const int kept = static_cast<int>(std::min<std::int64_t>(after, std::numeric_limits<int>::max()));
        m_server.Kept.Note({m_accountId, fmt::format("{} {}", T::Record.Name, good->Id),
                            kept - (before ? *before : 0), std::string(reason)});
        if (before) {
            amounts[good] = kept;
        } else {
            amounts.Add(good, kept);
        }
    });
    if (isCounted) {
        if (item.Type == Type::EQUIPMENT && item.Amount > 0)
            account.Equipment->NewEquipments.Add(RuleOf<EquipmentLevelType>(rules, item));
        return;
    }
    if (item.Type == Type::AVATAR_ELEMENT) {
        const Ref<AvatarElement> element = RuleOf<AvatarElement>(rules, item);
        List<Ref<AvatarElement>>& owned = account.AvailableAvatars->AvailableAvatarElements;
        if (std::ranges::find(owned, element) == owned.end()) owned.Add(element);
    } else if (item.Type == Type::FEATURE_PACK) {
        for (int i = 0; i < std::max(1, item.Amount); ++i)
            AddPack(account, *RuleOf<FeaturePackType>(rules, item));
    } else {
        throw ArgumentException(fmt::format("Nobody can own a {}", item.Type));
    }
}

void Purse::AddPack(Account& account, const FeaturePackType& pack) {
    const Ref<FeaturePackData>* const owned = account.EnabledFeatures.Find(pack.EffectType);
    if (owned && (*owned)->ExpireType == FeaturePackExpireEnum::Infinite) return;
    int end = 0;
    if (pack.ExpireType == FeaturePackExpireEnum::ByDays) {
        const std::int64_t now = m_server.Calendar.Now().ToUnixMilliseconds() / 1000;
        const std::int64_t latest = std::numeric_limits<int>::max();  // in 2038
        end = static_cast<int>(
            std::min(latest, std::max<std::int64_t>(now, owned ? (*owned)->ExpireDate : 0) +
                                 pack.ExpireDuration * (Calendar::kDay / std::chrono::seconds(1))));
    }
    SetPack(account, pack, pack, end);
    if (pack.EffectType != FeaturePackEffectEnum::Premium) return;
    // What comes with it lasts as long, unless the player has it for longer.
    for (const int id : pack.EffectValue) {
        const auto part = m_server.Rules.Find<FeaturePackType>(id);
        if (!part) continue;
        const Ref<FeaturePackData>* const has = account.EnabledFeatures.Find(part->EffectType);
        const bool hasForLonger = has && ((*has)->ExpireType == FeaturePackExpireEnum::Infinite ||
                                          (end != 0 && (*has)->ExpireDate >= end));
        if (!hasForLonger) SetPack(account, *part, pack, end);
    }
}

/// The pack, with the term of that one.
void Purse::SetPack(Account& account, const FeaturePackType& pack, const FeaturePackType& term, int end) {
    const Ref<FeaturePackData> data = New<FeaturePackData>();
    data->EffectType = pack.EffectType;
    data->ExpireType = term.ExpireType;
    data->BeginTime = m_server.Calendar.Now();
    data->EffectValue.Clear();
    for (const int value : pack.EffectValue) data->EffectValue.Add(value);
    data->DurationLeft = term.ExpireType == FeaturePackExpireEnum::ByDays ? term.ExpireDuration : 0;
    data->ExpireDate = end;
    account.EnabledFeatures.Set(pack.EffectType, data);
}

void Purse::TellAmounts(const Products& changed) {
    Player* const player = m_server.PlayerOf(m_accountId);
    if (!player) return;
    const Account& account = m_server.Accounts.Get(m_accountId);
    const Content& rules = m_server.Rules;
    const auto has = [&](Type type) {
        return std::ranges::any_of(changed.ProductItems,
                                   [=](const auto& item) { return item->Type == type; });
    };
    if (has(Type::CURRENCY))
        player->Tell(New<SetAccountBalance>(
            ChangedAmounts<Currency>(rules, changed, Type::CURRENCY, account.Balance->Currency)));
    if (has(Type::CARD)) {
        const Ref<SetAccountCards> cards = New<SetAccountCards>();
        cards->Cards = ChangedAmounts<CardType>(rules, changed, Type::CARD, account.Balance->CardAmounts);
        player->Tell(cards);
    }
    if (has(Type::SCROLL))
        player->Tell(New<SetAccountScrolls>(
            ChangedAmounts<ScrollType>(rules, changed, Type::SCROLL, account.Scrolls->ScrollAmount)));
    if (has(Type::BATTERY))
        player->Tell(New<SetAccountBatteries>(
            ChangedAmounts<Battery>(rules, changed, Type::BATTERY, account.Heroes->Batteries)));
    if (has(Type::FEATURE_PACK)) player->Tell(PacksOf(m_server, account));
    for (const Ref<ProductItem>& item : changed.ProductItems) {
        if (item->Type == Type::AVATAR_ELEMENT)
            player->Tell(New<GiveAvatarElement>(RuleOf<AvatarElement>(rules, *item)));
        if (item->Type != Type::EQUIPMENT || item->Amount <= 0) continue;
        List<Ref<EquipmentLevelType>> given{Present};
        for (int i = 0; i < item->Amount; ++i) given.Add(RuleOf<EquipmentLevelType>(rules, *item));
        player->Tell(New<GiveEquipmentNotification>(std::move(given)));
    }
}

}  // namespace zarn::server
