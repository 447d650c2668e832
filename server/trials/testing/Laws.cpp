#include "server/trials/testing/Laws.h"

#include "shared/battle/results/Victory.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/Battle.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/combat/Aura.h"
#include "shared/battle/state/goals/Counters.h"
#include "shared/battle/state/goals/Flag.h"
#include "shared/battle/state/map/BattleCell.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/Dummy.h"
#include "shared/battle/state/map/ObjectKinds.h"
#include "shared/battle/state/sides/BattleAlliance.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/units/Unit.h"
#include "shared/battle/state/world/IncrementCounterComponent.h"

namespace zarn::server {
namespace {

using Lines = std::vector<std::string>;

/// The unit that takes a place, or for which a dummy or a skirt takes it.
const Unit* HolderOf(const Dynamic* object) {
    if (!object) return nullptr;
    if (object->DynCategory == DynamicCategory::DYNAMIC_CATEGORY_DUMMY ||
        object->DynCategory == DynamicCategory::DYNAMIC_CATEGORY_SKIRT)
        return static_cast<const Dummy*>(object)->Unit.get();
    return ObjectAs<Unit>(object);
}

void FindDeadHolders(const Battle& battle, Lines& broken) {
    const BattleMap& map = *battle.Map;
    for (int x = 0; x < map.MapW; ++x) {
        for (int y = 0; y < map.MapH; ++y) {
            const auto look = [&](const Ref<Dynamic>& object) {
                const Unit* const unit = HolderOf(object.get());
                if (unit && unit->Life == 0)
                    broken.push_back(fmt::format("The dead unit {} of type {} holds {}, {}", unit->Id,
                                                 unit->UnType->Id, x, y));
            };
            const BattleCell& cell = map.CellAt(x, y);
            const BattleCellBasic* const places[] = {&cell, cell.Crosscell.get()};
            for (const BattleCellBasic* place : places) {
                look(place->Dynamic);
                for (const Ref<Dynamic>& skirt : place->Skirts) look(skirt);
            }
            look(cell.Air);
            look(cell.Underground);
        }
    }
}

int FoodOfUnits(const BattleSide& side) {
    int food = 0;
    for (const Ref<Unit>& unit : side.Units) {
        if (unit && unit->Life != 0 && !unit->PreUnit() && !unit->Shade && !unit->UnType->Interceptor())
            food += unit->UnType->Food;
    }
    return food;
}

int FoodInBarracks(const BattleSide& side) {
    int food = 0;
    for (const Ref<Building>& building : side.Buildings) {
        if (!building) continue;
        for (const Ref<UnitType>& type :
             {building->CurrTrain, building->CurrMoveOut, building->NuclearMissile}) {
            if (type) food += type->Food;
        }
    }
    return food;
}

/// In the arena, the second side of an alliance holds units for which the first one has paid.
void CompareFood(const Battle& battle, const BattleSide& side, Lines& broken) {
    int food = FoodOfUnits(side) + FoodInBarracks(side);
    if (battle.Arena()) {
        const List<Ref<BattleSide>>& sides = battle.Alliances[side.Alliance]->Sides;
        if (sides[0].get() != &side || side.PlayerType != PlayerTypeEnum::ALIVE) return;
        if (sides.Count() > 1) food += FoodOfUnits(*sides[1]);
    }
    if (food != side.FoodDemand)
        broken.push_back(
            fmt::format("Side {} feeds {}, but its army eats {}", side.Id, side.FoodDemand, food));
}

bool Has(const AuraType& type, AuraEffectEnum effect) {
    return std::ranges::count(type.AllyEffects, effect) + std::ranges::count(type.EnemyEffects, effect) > 0;
}

void FindStrayEffects(const Dynamic& object, Lines& broken) {
    for (const auto& [effect, value] : std::span(object.AuraEffectMap.Data(), object.AuraEffectMap.Count())) {
        const bool isCaused = std::ranges::any_of(object.UnderAuras, [&](const Ref<UnderAura>& entry) {
            return !entry->Removed && Has(*entry->Aura, effect);
        });
        if (value != 0 && !isCaused)
            broken.push_back(fmt::format("{} has {} of effect {} without an aura", object.Id, value,
                                         static_cast<int>(effect)));
    }
}

}  // namespace

Lines Laws::Broken(const Battle& battle) {
    Lines broken;
    FindDeadHolders(battle, broken);
    for (const Ref<BattleSide>& side : battle.SidesOrdered) {
        CompareFood(battle, *side, broken);
        for (const Ref<Unit>& unit : side->Units) {
            if (unit && unit->Life > 0) FindStrayEffects(*unit, broken);
        }
        for (const Ref<Building>& building : side->Buildings) {
            if (building && building->Life > 0) FindStrayEffects(*building, broken);
        }
    }
    if (battle.Arena()) {
        for (const Ref<BattleAlliance>& alliance : battle.Alliances) WatchFallen(battle, *alliance, broken);
    }
    return broken;
}

void Laws::WatchFallen(const Battle& battle, const BattleAlliance& alliance, Lines& broken) {
    if (BattleAct::StillPlays(alliance)) return;
    int points = 0;
    for (const Ref<Flag>& flag : battle.Flags) {
        for (const Ref<ecs::IncrementCounterComponent>& income : flag->IncrementCounters) {
            const Ref<Counter>* const counter = alliance.Sides[0]->Counters.Find(income->CounterId);
            if (counter) points += (*counter)->Amount;
        }
    }
    int& before = m_pointsOfFallen.try_emplace(alliance.Id, points).first->second;
    if (std::exchange(before, points) < points)
        broken.push_back(fmt::format("Alliance {} is out and earns points", alliance.Id));
}

}  // namespace zarn::server
