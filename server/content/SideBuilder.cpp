#include "server/content/SideBuilder.h"

#include "platform/values/Letters.h"
#include "server/content/BattleBuilder.h"
#include "server/content/Dictionaries.h"
#include "shared/battle/powers/Boosts.h"
#include "shared/battle/powers/Scrolls.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/MineType.h"
#include "shared/battle/rules/PeasantType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/protocol/dictionaries/Dictionaries.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

/// Factions, the rules of their workers and those of their heroes have the faction's number as their id.
template <class T>
Ref<T> OfFaction(const List<Ref<T>>& entities, FactionEnum faction) {
    for (const Ref<T>& entity : entities) {
        if (entity->Id == static_cast<int>(faction)) return entity;
    }
    throw ContentException(fmt::format("There is no {} for the faction {}", T::Record.Name, faction));
}

/// The pairs of a faction's number and a side's number that have the same name.
const std::vector<std::pair<const Row*, const Row*>>& SharedConstants() {
    static const auto pairs = [] {
        std::vector<std::pair<const Row*, const Row*>> found;
        for (const Row& from : Fraction::Record.Rows) {
            if (!from.IsMember() || from.Type->Form > Wire::Long) continue;
            for (const Row& to : BattleSide::Record.Rows) {
                if (to.IsMember() && to.Type->Form == from.Type->Form &&
                    EqualsIgnoringCase(to.Name, from.Name)) {
                    found.emplace_back(&from, &to);
                }
            }
        }
        return found;
    }();
    return pairs;
}

void CopyConstants(const Fraction& faction, BattleSide& side) {
    for (const auto& [from, to] : SharedConstants()) {
        std::memcpy(PlaceOf(side, *to), PlaceOf(faction, *from), from->Type->Size);
    }
    side.Mana = faction.ManaStart;
    // The faction lists the kinds of targets, the most wanted first.
    side.EnemyPriority.Clear();
    for (int key : faction.EnemyPriority) side.EnemyPriority.Set(key, side.EnemyPriority.Count());
}

/// Tuning, boosts, scripts and statistics write into these.
bool IsOwnedBySide(const HolmvikSerializable& record) {
    const RecordType* type = &record.recordType();
    return type->Form != Wire::Entity || type == &UnitType::Record || type == &UnitStateType::Record ||
           type == &WeaponType::Record || type == &AbilityType::Record || type == &BuildingType::Record ||
           type == &BuildingLevelType::Record || type == &MineType::Record;
}

Ref<FractionConfiguration> TypesOf(const Ref<Fraction>& faction, const BattleDictionary& rules) {
    const Ref<FractionConfiguration> types = New<FractionConfiguration>();
    for (const Ref<UnitType>& type : rules.UnitTypes) {
        if (type->Fraction == faction) types->UnitTypes.Add(type);
    }
    for (const Ref<BuildingType>& type : rules.BuildingTypes) {
        if (type->Fraction == faction) types->BuildingTypes.Add(type);
    }
    types->Mines = rules.Mines;
    return types;
}

void GiveOwnTypes(BattleSide& side, const BattleDictionary& rules) {
    const Ref<FractionConfiguration> types = DeepCopy(TypesOf(side.Fract, rules), IsOwnedBySide);
    for (const Ref<HolmvikSerializable>& record : RecordsOf(types, IsOwnedBySide)) {
        if (auto* type = dynamic_cast<Entity*>(record.get()))
            type->Id += side.Id * BattleConstants::TYPE_ID_DIAP;
    }
    side.UnTypes = ById(types->UnitTypes);
    side.BuTypes = ById(types->BuildingTypes);
    side.MineTypes = ById(types->Mines);
}

template <class Stack, class Type>
Map<int, Ref<Stack>> Stock(const Map<int, int>& counts, const Map<int, Ref<Type>>& types) {
    Map<int, Ref<Stack>> stock{Present};
    for (const auto& [id, count] : counts) stock.Add(id, New<Stack>(types[id], count));
    return stock;
}

}  // namespace

Ref<BattleSide> BuildSide(int id, const SideSetup& setup, const Battle& battle,
                          const BattleDictionary& rules) {
    const Ref<BattleSide> side = New<BattleSide>();
    side->Id = id;
    side->PlayerType = setup.PlayerType;
    side->AccountId = setup.AccountId;
    side->Version = Battle::VERSION_CURR;
    side->Fract = OfFaction(rules.Fractions, setup.Faction);
    side->PeasantType = OfFaction(rules.Peasants, setup.Faction);
    side->HeroParam = OfFaction(rules.HeroParam, setup.Faction);
    CopyConstants(*side->Fract, *side);
    GiveOwnTypes(*side, rules);

    side->Scrolls = Stock<Scroll>(setup.Scrolls, battle.ScrollTypes);
    side->Boosts = Stock<Boost>(setup.Boosts, battle.BoostTypes);
    side->BoostsPreferred.Clear();
    side->Batteries.Clear();
    side->MetaQuests.Clear();
    return side;
}

}  // namespace zarn::server
