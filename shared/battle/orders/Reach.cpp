#include "shared/battle/orders/Reach.h"

#include "shared/battle/combat/targets/LineOfFire.h"
#include "shared/battle/combat/targets/TargetSearch.h"
#include "shared/battle/fog/Visibility.h"
#include "shared/battle/map/Bearings.h"
#include "shared/battle/map/Searches.h"
#include "shared/battle/orders/Destinations.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/Versions.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/units/Unit.h"

namespace zarn::inline battle {

using namespace CheckAndCalc;
using namespace UnitAct;

namespace {

bool IsLand(const Battle& battle, int x, int y) {
    return getCellOccupation(*battle.Map, x, y) != UnitOccupationEnum::WATER;
}

bool HasToComeClose(const Battle& battle, const Unit& un, const Dynamic& target, int cellX, int cellY) {
    if (battle.Map->isCellWithinMap(cellX, cellY) && !objVisible(battle, target, un.FogPos))
        return !ComesUpToSee(battle, un, cellX, cellY);
    const UnitOccupationEnum layer = getObjOccupation(battle, target);
    const bool isInWater = layer == UnitOccupationEnum::WATER || layer == UnitOccupationEnum::SUBWATER;
    return un.UnType->Torpedo && isInWater && !traceTarget(battle, un, target);
}

}  // namespace

bool StaysPut(const Unit& un) {
    return un.TaskVisual == UnitTaskType::HOLD_POSITION || un.AuraEffect(AuraEffectEnum::ENSNARE) > 0;
}

int ReachTo(const Battle& battle, const Unit& un, const Dynamic& target, int cellX, int cellY) {
    if (un.UnType->Carrier()) return SquaredLength(un.Side->CarrierAttackDistance, 0);
    if (HasToComeClose(battle, un, target, cellX, cellY)) return kUndergoOfTouch;

    const UnitOccupationEnum layer = getObjOccupation(battle, target);
    if (un.UnType->Spec == SpecEnum::SUBMARINE) {
        const bool surfaces = IsLand(battle, cellX, cellY) ||
                              target.DynCategory == DynamicCategory::DYNAMIC_CATEGORY_EMPTY_TARGET;
        return un.calcUndergo(battle, surfaces ? 1 : 0, layer);
    }
    const int state = un.UnType->DrillOrGhostRider() ? 0 : un.State;
    if (un.SniperInForest)
        return SquaredLength(un.calcUndergoOriginal(battle, state, layer) - un.Side->ForestFireDistDrop, 0);
    return un.calcUndergo(battle, state, layer);
}

bool ComesUpToSee(const Battle& battle, const Unit& un, int cellX, int cellY) {
    return un.UnType->Spec == SpecEnum::SUBMARINE && IsLand(battle, cellX, cellY) &&
           Versions::LurkersComeUpToSee(battle);
}

bool IsInReach(const Battle& battle, const Unit& un, const Dynamic& target) {
    return calcFireDistanceMisc(battle, un, target) <=
           un.calcUndergo(battle, un.State, getObjOccupation(battle, target));
}

}  // namespace zarn::inline battle
