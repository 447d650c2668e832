#include "shared/battle/orders/Reach.h"

#include <cmath>

#include "shared/battle/combat/targets/LineOfFire.h"
#include "shared/battle/combat/targets/TargetSearch.h"
#include "shared/battle/fog/Visibility.h"
#include "shared/battle/map/Bearings.h"
#include "shared/battle/map/Ground.h"
#include "shared/battle/map/Searches.h"
#include "shared/battle/orders/Destinations.h"
#include "shared/battle/paths/Planning.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/Versions.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/Neighbourhood.h"
#include "shared/battle/state/map/ObjectKinds.h"
#include "shared/battle/state/map/Place.h"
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

int ReachInState(const Battle& battle, const Unit& un, const Dynamic& target, int state) {
    const UnitOccupationEnum layer = getObjOccupation(battle, target);
    const bool staysBehind =
        Versions::SoldiersUseTheirWholeReach(battle) && IsBeyondItsGround(battle, un, target);
    return staysBehind ? SquaredLength(un.calcUndergoOriginal(battle, state, layer), 0)
                       : un.calcUndergo(battle, state, layer);
}

/// Where it stands or, of something large, the nearest cell.
Place PlaceOfTarget(const Unit& un, const Dynamic& target) {
    if (const Unit* const other = ObjectAs<Unit>(&target)) return PlaceOf(*other);
    const Extent::Point cell = ExtentOf(target).CellNearestTo(un.X, un.Y);
    return {cell.X, cell.Y};
}

/// Whether nobody else stays in that place.
bool HasRoomFor(const Battle& battle, const Unit& un, Place place) {
    const auto isFree = [&](const BattleCellBasic& taken) {
        const Unit* const there = taken.Dynamic ? UnitBehind(*taken.Dynamic) : &un;
        return there == &un || (there && there->Moving);
    };
    if (place.Cross && un.UnType->Cross != CrossEnum::YES) return false;
    bool hasRoom = isFree(battle.Map->PlaceAt(place.X, place.Y, place.Cross));
    if (!hasRoom || !un.UnType->Skirted()) return hasRoom;
    ForEachPlaceOfSkirt(*battle.Map, place.X, place.Y, [&](const BattleCellBasic& around) {
        hasRoom &= isFree(around) || !around.cantPutSkirt(un.Id, battle.Version);
    });
    return hasRoom;
}

/// Whether it would strike the target from a free place on its own ground.
bool HasPlaceToStrikeFrom(const Battle& battle, const Unit& un, const Dynamic& target) {
    const BattleMap& map = *battle.Map;
    const int own = PieceOfGround(*battle.Map, un, PlaceOf(un));
    const Extent extent = ExtentOf(target);
    const Place there = PlaceOfTarget(un, target);
    const int reach = ReachTo(battle, un, target, there.X, there.Y);
    const int cells = static_cast<int>(std::sqrt(reach)) / BattleCell::WH + 1;
    const Unit* const enemy = ObjectAs<Unit>(&target);
    const int seenWithin = enemy ? enemy->StateType().Invisible : -1;
    const auto strikesFrom = [&](Place place) {
        if (PieceOfGround(map, un, place) != own) return false;
        const Extent::Point nearest = extent.PointNearestToCell(place.X, place.Y);
        const int distance = SquaredLength(nearest.X - LogicOf(place.X, place.Cross),
                                           nearest.Y - LogicOf(place.Y, place.Cross));
        const bool seesIt = seenWithin < 0 || calcDistanceSight(battle.MiscData, place.X, place.Y, there.X,
                                                                there.Y) <= seenWithin;
        return distance <= reach && seesIt && HasRoomFor(battle, un, place);
    };
    for (int y = std::max(extent.Y - cells, 0); y < std::min(extent.Y + extent.H + cells, +map.MapH); ++y) {
        for (int x = std::max(extent.X - cells, 0); x < std::min(extent.X + extent.W + cells, +map.MapW);
             ++x) {
            if (strikesFrom({x, y, false}) || strikesFrom({x, y, true})) return true;
        }
    }
    return false;
}

}  // namespace

bool StaysPut(const Unit& un) {
    return un.TaskVisual == UnitTaskType::HOLD_POSITION || un.AuraEffect(AuraEffectEnum::ENSNARE) > 0;
}

int ReachTo(const Battle& battle, const Unit& un, const Dynamic& target, int cellX, int cellY) {
    if (un.UnType->Carrier()) return SquaredLength(un.Side->CarrierAttackDistance, 0);
    if (HasToComeClose(battle, un, target, cellX, cellY)) return kUndergoOfTouch;

    if (un.UnType->Spec == SpecEnum::SUBMARINE) {
        const bool surfaces = IsLand(battle, cellX, cellY) ||
                              target.DynCategory == DynamicCategory::DYNAMIC_CATEGORY_EMPTY_TARGET;
        return ReachInState(battle, un, target, surfaces ? 1 : 0);
    }
    const int state = un.UnType->DrillOrGhostRider() ? 0 : un.State;
    if (!un.SniperInForest) return ReachInState(battle, un, target, state);
    const int reach = un.calcUndergoOriginal(battle, state, getObjOccupation(battle, target));
    return SquaredLength(reach - un.Side->ForestFireDistDrop, 0);
}

bool ComesUpToSee(const Battle& battle, const Unit& un, int cellX, int cellY) {
    return un.UnType->Spec == SpecEnum::SUBMARINE && IsLand(battle, cellX, cellY) &&
           Versions::LurkersComeUpToSee(battle);
}

bool IsInReach(const Battle& battle, const Unit& un, const Dynamic& target) {
    const Place there = PlaceOfTarget(un, target);
    const int reach = Versions::SoldiersKnowTheirReach(battle)
                          ? ReachTo(battle, un, target, there.X, there.Y)
                          : un.calcUndergo(battle, un.State, getObjOccupation(battle, target));
    return calcFireDistanceMisc(battle, un, target) <= reach;
}

bool FliesAwayFrom(const Unit& un, const Dynamic& target) {
    const Unit* const plane = ObjectAs<Unit>(&target);
    return plane && plane->AirbornePlane() && !un.UnType->Plane();
}

bool IsBeyondItsGround(const Battle& battle, const Unit& un, const Dynamic& target) {
    if (un.Helicopter() || un.UnType->Plane()) return false;
    const Place there = PlaceOfTarget(un, target);
    const int own = PieceOfGround(*battle.Map, un, PlaceOf(un));
    return own != 0 && battle.Map->isCellWithinMap(there.X, there.Y) &&
           PieceOfGround(*battle.Map, un, there) != own;
}

bool CanGetAt(Battle& battle, Unit& un, Dynamic& target) {
    if (!Versions::SoldiersKnowTheirReach(battle) || IsInReach(battle, un, target)) return true;
    if (StaysPut(un) || FliesAwayFrom(un, target)) return false;
    return !IsBeyondItsGround(battle, un, target) ||
           (HasPlaceToStrikeFrom(battle, un, target) && PathAct::CanComeWithinReach(battle, un, target));
}

}  // namespace zarn::inline battle
