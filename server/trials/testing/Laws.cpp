#include "server/trials/testing/Laws.h"

#include <optional>

#include "shared/battle/combat/auras/Auras.h"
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
        if (sides[0].get() != &side) return;
        if (sides.Count() > 1) food += FoodOfUnits(*sides[1]);
    }
    if (food != side.FoodDemand)
        broken.push_back(
            fmt::format("Side {} feeds {}, but its army eats {}", side.Id, side.FoodDemand, food));
}

/// What the auras on an object add up to. None where one of them multiplies, as then their order matters.
std::optional<int> SumOfAuras(const Battle& battle, const Dynamic& object, AuraEffectEnum effect) {
    int sum = 0;
    for (const Ref<UnderAura>& entry : object.UnderAuras) {
        if (entry->Removed) continue;
        const AuraType& type = *entry->Aura;
        const Array<AuraEffectEnum>& effects = entry->Ally ? type.AllyEffects : type.EnemyEffects;
        for (int i = 0; i < effects.Length(); ++i) {
            const AuraTargetEnum target = (entry->Ally ? type.AllyTargets : type.EnemyTargets)[i];
            if (effects[i] != effect || !AddAuraSystem::isUnitForAuraEffect(battle, object, target)) continue;
            if (type.Flags & AuraFlagValues::EFFECT_MULTIPLY_PROM) return std::nullopt;
            sum += (entry->Ally ? type.AllyValues : type.EnemyValues)[i];
        }
    }
    return sum;
}

void CompareEffects(const Battle& battle, const Dynamic& object, Lines& broken) {
    for (const auto& [effect, value] : std::span(object.AuraEffectMap.Data(), object.AuraEffectMap.Count())) {
        const int sum = SumOfAuras(battle, object, effect).value_or(value);
        if (value != sum)
            broken.push_back(fmt::format("{} of type {} has {} of {}, but its auras give {}", object.Id,
                                         object.TypeId(), value, effect, sum));
    }
}

}  // namespace

Lines Laws::Broken(const Battle& battle) {
    Lines broken;
    FindDeadHolders(battle, broken);
    for (const Ref<BattleSide>& side : battle.SidesOrdered) {
        CompareFood(battle, *side, broken);
        for (const Ref<Unit>& unit : side->Units) {
            if (unit && unit->Life > 0) CompareEffects(battle, *unit, broken);
        }
        for (const Ref<Building>& building : side->Buildings) {
            if (building && building->Life > 0) CompareEffects(battle, *building, broken);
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
