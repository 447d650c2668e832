#include "server/content/Balance.h"
#include "server/content/Loadout.h"
#include "server/game/Cheats.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Quests.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/protocol/equipment/EquipmentUtils.h"
#include "shared/protocol/equipment/WornEquipment.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::server {
namespace {

using Item = Ref<EquipmentLevelType>;

/// Each sale is paid for once.
struct KeptSales {
    static constexpr std::string_view kShelf = "sales";
    int Count = 0;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptSales, Count)
const GoesWithAccount<KeptSales> kKeptSales;

/// Null for what nobody could wear.
EquipmentSlots* SlotsOf(Account& account, const Entity& wearer) {
    const CardTypeEnum type = WornEquipment::GetCardTypeEnumByEntityId(wearer);
    const int count = WornEquipment::GetSlotsCount(type);
    if (count == 0 || !HasOpened(account, wearer)) return nullptr;
    auto& wearers = account.Equipment->EquipmentsOnByTypeAndEntityId;
    if (!wearers.Contains(type)) wearers.Add(type, {Present});
    if (!wearers[type].Contains(wearer.Id)) wearers[type].Add(wearer.Id, {Present});
    EquipmentSlots& slots = wearers[type][wearer.Id];
    while (slots.Count() < count) slots.Add(nullptr);
    return &slots;
}

/// Where one piece of equipment is: in a slot, or in the storage.
class Place {
 public:
    /// Without a wearer it is the storage.
    Place(Player& player, const Ref<Entity>& sentWearer, const Item& item)
        : m_storage(player.Account().Equipment->Equipments), m_item(item) {
        if (!item) return;
        const Ref<Entity> wearer = player.Known(sentWearer);
        EquipmentSlots* const slots = wearer ? SlotsOf(player.Account(), *wearer) : nullptr;
        const int index = slots ? slots->IndexOf(item) : -1;
        if (index >= 0) m_slot = &(*slots)[index];
        m_isThere = sentWearer ? m_slot != nullptr : m_storage.GetOr(item, 0) > 0;
    }

    bool HasItem() const { return m_isThere; }
    void Take() {
        if (m_slot) {
            *m_slot = nullptr;
        } else if (--m_storage[m_item] == 0) {
            m_storage.Remove(m_item);
        }
    }
    void Put(const Item& item) {
        if (m_slot) {
            *m_slot = item;
        } else {
            m_storage.Set(item, m_storage.GetOr(item, 0) + 1);
        }
    }

 private:
    Map<Item, int>& m_storage;
    const Item m_item;
    Item* m_slot = nullptr;
    bool m_isThere = false;
};

/// What comes and goes here does not pass the purse, which notes all else.
void NoteItem(const Player& player, const Item& item, int amount, const std::string& reason) {
    player.Server.Kept.Note(
        {player.AccountId, fmt::format("EquipmentLevelType {}", item->Id), amount, reason});
}

const AnswerTo<EquipmentPutOnRequest> kPutOn([](Player& player, EquipmentPutOnRequest& request) {
    const Item item = player.Known(request.Equipment);
    const Ref<Entity> wearer = player.Known(request.Entity);
    Place storage(player, nullptr, item);
    EquipmentSlots* const slots = wearer && storage.HasItem() && WornEquipment::CanEquipItem(*wearer, *item)
                                      ? SlotsOf(player.Account(), *wearer)
                                      : nullptr;
    const int same = slots ? WornEquipment::GetSlotWithTheSameCategory(*slots, *item) : -1;
    if (!slots || request.SlotIndex < 0 || request.SlotIndex >= slots->Count() ||
        (same >= 0 && same != request.SlotIndex))
        return Refusal<EquipmentPutOnAnswer>(EquipmentPutOnAnswer::STATUS_ERROR);
    storage.Take();
    if (const Item worn = std::exchange((*slots)[request.SlotIndex], item)) storage.Put(worn);
    return New<EquipmentPutOnAnswer>();
});

const AnswerTo<EquipmentPutOffRequest> kPutOff([](Player& player, EquipmentPutOffRequest& request) {
    const Item item = player.Known(request.Equipment);
    Place slot(player, request.Entity, item);
    if (!request.Entity || !slot.HasItem())
        return Refusal<EquipmentPutOffAnswer>(EquipmentPutOffAnswer::STATUS_ERROR);
    slot.Take();
    Place(player, nullptr, item).Put(item);
    return New<EquipmentPutOffAnswer>();
});

/// Of which levels items are, and what their wearers need for the last one.
Ref<EquipmentConfiguration> LimitsOfEquipment(const Content& rules) {
    int last = 1;
    for (const Item& item : rules.All<EquipmentLevelType>()) last = std::max<int>(last, item->Level);
    const Ref<EquipmentConfiguration> limits = New<EquipmentConfiguration>();
    limits->CommonMaxLvl = limits->RareMaxLvl = limits->EpicMaxLvl = last;
    for (const RarityEnum rarity : {RarityEnum::NORMAL, RarityEnum::RARE, RarityEnum::UNIQUE})
        limits->RarityConfigs.Add(rarity, New<RarityConfig>(1, last, rules.Balance().UnitLevelForBestItems));
    return limits;
}

/// Whether the wearer is good enough for that level of an item.
bool MayWear(const Account& account, const UnitType& wearer, const EquipmentLevelType& next,
             const Content& rules) {
    const Ref<EquipmentConfiguration> limits = LimitsOfEquipment(rules);
    const Ref<RarityConfig> limit = limits->RarityConfigs.GetOr(next.Rarity, nullptr);
    const int master = wearer.ParentUnitIfExist();
    const int level = ReachedLevel(account, UpgradeTypeEnum::UNIT, master ? master : wearer.Id);
    return limit && level > 0 &&
           EquipmentUtils::calculateAllowedEquipmentLevel(limit->MinEquipmentLevel, limit->MaxEquipmentLevel,
                                                          limit->MaxUnitLevel, level) >= next.Level;
}

/// Who wears it, or else everybody who could.
std::vector<Ref<UnitType>> WearersOf(const EquipmentLevelType& item, const Entity* wearer,
                                     const Content& rules) {
    std::vector<Ref<UnitType>> wearers;
    for (const auto& [id, actions] : item.ActionsByTypeId) {
        const Ref<UnitType> unit = rules.Find<UnitType>(id);
        if (unit && (!wearer || wearer->Id == id)) wearers.push_back(unit);
    }
    return wearers;
}

/// NONE where they are of both.
FactionEnum ArmyOf(const std::vector<Ref<UnitType>>& wearers) {
    for (const FactionEnum army : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        if (std::ranges::all_of(wearers, [=](const auto& unit) { return unit->Fraction->Type() == army; }))
            return army;
    }
    return FactionEnum::NONE;
}

int CostOf(const Account& account, const EquipmentLevelType& next, FactionEnum army, const Content& rules) {
    return CalcCommon::calculateDiscountedPrice(
        next.UpgradeCost, TalentEffect(account, TalentType::LOWER_COST_GOLD_FOR_EQUIPMENT, army, rules));
}

const AnswerTo<EquipmentUpgradeRequest> kUpgradeItem([](Player& player, EquipmentUpgradeRequest& request) {
    const Content& rules = player.Server.Rules;
    const Item item = player.Known(request.Equipment);
    Place place(player, request.Entity, item);
    if (!place.HasItem()) return Refusal<EquipmentUpgradeAnswer>(EquipmentUpgradeAnswer::STATUS_ERROR);
    const std::vector<Item> all = rules.All<EquipmentLevelType>();
    const auto next = std::ranges::find(all, item->Id, &EquipmentLevelType::UpgradeRequirement);
    const auto wearers = WearersOf(*item, request.Entity.get(), rules);
    if (next == all.end() || std::ranges::none_of(wearers, [&](const Ref<UnitType>& wearer) {
            return MayWear(player.Account(), *wearer, **next, rules);
        }))
        return Refusal<EquipmentUpgradeAnswer>(EquipmentUpgradeAnswer::EQUIPMENT_UPGRADE_LOCKED);
    const std::string reason = fmt::format("equipment/{}", (*next)->Id);
    const FactionEnum army = ArmyOf(wearers);
    if (!player.Purse().Pay(Currency::ID_SOFT, CostOf(player.Account(), **next, army, rules), reason))
        return Refusal<EquipmentUpgradeAnswer>(EquipmentUpgradeAnswer::STATUS_ERROR);
    place.Take();
    place.Put(*next);
    NoteItem(player, item, -1, reason);
    NoteItem(player, *next, 1, reason);
    AdvanceQuests(player.Server, player.AccountId, {QuestConditionEnum::UPGRADE_LEVEL, 0, 1, army});
    return New<EquipmentUpgradeAnswer>();
});

const AnswerTo<EquipmentSellRequest> kSell([](Player& player, EquipmentSellRequest& request) {
    const Item item = player.Known(request.Equipment);
    Place place(player, request.Entity, item);
    if (!place.HasItem()) return Refusal<EquipmentSellAnswer>(EquipmentSellAnswer::STATUS_ERROR);
    place.Take();
    const std::string reason =
        fmt::format("sale/{}", ++player.Server.Kept.Edit<KeptSales>(player.AccountId).Count);
    NoteItem(player, item, -1, reason);
    player.Purse().Grant(Currency::ID_SOFT, item->SellCost, reason);
    return New<EquipmentSellAnswer>();
});

const AnswerTo<EquipmentCheckNewRequest> kLookAtItems([](Player& player, EquipmentCheckNewRequest& request) {
    for (const Item& seen : request.EquipmentLevelTypes) {
        if (const Item item = player.Known(seen)) player.Account().Equipment->NewEquipments.Remove(item);
    }
    return New<EquipmentCheckNewAnswer>();
});

/// What somebody wears who is no longer in the game, or may wear it no longer, goes back to the storage.
void PutAwayWhatNobodyWears(GameServer& server, Account& account) {
    AccountEquipment& equipment = *account.Equipment;
    std::vector<std::pair<CardTypeEnum, int>> gone;
    for (const auto& [type, wearers] : equipment.EquipmentsOnByTypeAndEntityId) {
        for (const auto& [id, slots] : wearers) {
            const Ref<UnitType> wearer = server.Rules.Find<UnitType>(id);
            const bool isThere = wearer && wearer->Id == id;
            if (!isThere) gone.emplace_back(type, id);
            for (Item& item : slots) {
                if (!item || (isThere && WornEquipment::CanEquipItem(*wearer, *item))) continue;
                equipment.Equipments.Set(item, equipment.Equipments.GetOr(item, 0) + 1);
                item = nullptr;
            }
        }
    }
    for (const auto& [type, id] : gone) equipment.EquipmentsOnByTypeAndEntityId[type].Remove(id);
}

const Feature kEquipment{{
    .Switches = {CommonFeature::EQUIPMENT_MAX_UPGRADE},
    .OnLogon = PutAwayWhatNobodyWears,
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            configuration.EquipmentConfiguration = LimitsOfEquipment(server.Rules);
        },
}};

// What testers may do

const Cheat kThrowItemsAway("deleteEquipments", [](Player& player, const CheatParameters&) {
    AccountEquipment& equipment = *player.Account().Equipment;
    for (const auto& [item, count] : equipment.Equipments) NoteItem(player, item, -count, "cheat");
    for (const auto& [type, wearers] : equipment.EquipmentsOnByTypeAndEntityId) {
        for (const auto& [id, slots] : wearers) {
            for (const Item& item : slots) {
                if (item) NoteItem(player, item, -1, "cheat");
            }
        }
    }
    equipment.Equipments.Clear();
    equipment.EquipmentsOnByTypeAndEntityId.Clear();
    equipment.NewEquipments.Clear();
    return "";
});

const Cheat kGetItems("setEquipments", [](Player& player, const CheatParameters& wish) {
    const int level = wish.Number("equipmentLVL", 0, 1000);
    Products items;
    for (const Item& item : player.Server.Rules.All<EquipmentLevelType>()) {
        if (item->Level == level)
            items.ProductItems.Add(New<ProductItem>(ProductItemTypeEnum::EQUIPMENT, item->Id, 1));
    }
    GrantByCheat(player, items);
    return "";
});

}  // namespace
}  // namespace zarn::server
