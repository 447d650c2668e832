#include "client/battle/selection/EntitySelectionHelper.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/geometry/Util3d.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/TypeIds.h"

namespace zarn::view::EntitySelectionHelper {

namespace {

using Condition = ConditionSelectionDelegate;

constexpr int kLeastDiagonal = 5;  // pixels
constexpr std::size_t kLeastCorners = 3;

bool IsSoldier(const ClientUnit& unit) { return !ClientUnitHelper::IsWorker(unit); }
bool IsShip(const ClientUnit& unit) { return ClientUnitHelper::IsWater(unit.Prototype()); }
bool IsOnDuty(const ClientUnit& unit) {
    return unit.TaskType() == ClientUnitTaskType::HoldPosition ||
           unit.TaskType() == ClientUnitTaskType::Patrol;
}
bool IsOfRace(const ClientUnit& unit, std::span<const RaceEnum> races) {
    return std::ranges::count(races, unit.Prototype().Race) > 0;
}
bool IsOfType(const ClientUnit& unit, std::span<const int> types) {
    return std::ranges::count(types, unit.Prototype().Id) > 0;
}

std::vector<ClientUnit*> Where(UnitSpan units, const Condition& condition) {
    std::vector<ClientUnit*> found;
    for (ClientUnit* unit : units) {
        if (condition(*unit)) found.push_back(unit);
    }
    return found;
}

void SelectAll(const Condition& condition) {
    PlayerSelection().SetSelection(Where(Entities().OwnSide().Units(), condition));
}

/// Where all of a kind are busy, those of them who are selected stay so.
void SelectFree(const Condition& isOfKind, const Condition& isFree) {
    const std::vector<ClientUnit*> found = Where(
        Entities().OwnSide().Units(), [&](const ClientUnit& unit) { return isOfKind(unit) && isFree(unit); });
    PlayerSelection().SetSelection(found.empty() ? Where(PlayerSelection().SelectedUnits(), isOfKind)
                                                 : found);
}

bool Take(UnitSpan units, bool add) {
    if (!add) {
        PlayerSelection().SetSelection(units);
    } else if (!units.empty()) {
        PlayerSelection().AddOrSetSelection(units);
    }
    return !units.empty();
}

bool TakeUnitAt(Vector2 point, const Condition& condition, bool add) {
    ClientUnit* const unit = GetUnitByPoint(point);
    return unit && (!condition || condition(*unit)) && Take({&unit, 1}, add);
}

bool TakeRectangle(const RectI& rect, const Condition& ofTap, const Condition& ofShape, bool add) {
    if (rect.Diagonal() < kLeastDiagonal && TakeUnitAt({rect.Center().X, rect.Center().Y}, ofTap, add))
        return true;
    return SelectUnits(ofShape, [&](Vector2 point) { return rect.Contains(point); }, add, false);
}

bool TakePolygon(std::span<const Vector2> polygon, bool add) {
    if (!polygon.empty() && polygon.size() < kLeastCorners && TakeUnitAt(polygon.front(), {}, add))
        return true;
    return SelectUnits({}, [&](Vector2 point) { return Util3d::PointInPolygon(point, polygon); }, add, false);
}

}  // namespace

std::vector<ClientUnit*> GetSelectionUnits(const Condition& condition,
                                           const PolygonCheckerDelegate& polygonChecker, bool force) {
    return Where(Entities().OwnSide().Units(), [&](const ClientUnit& unit) {
        return (!condition || condition(unit)) && (force || unit.IsCanSelectable()) &&
               polygonChecker(EntityPositionToScreenPoint(unit));
    });
}

bool SelectUnits(const Condition& condition, const PolygonCheckerDelegate& polygonChecker, bool add,
                 bool force) {
    return Take(GetSelectionUnits(condition, polygonChecker, force), add);
}

bool SelectUnitsByRectangle(const RectI& rect, const Condition& condition) {
    return TakeRectangle(rect, condition, condition, false);
}
bool AddSelectUnitsByRectangle(const RectI& rect, const Condition& condition) {
    return TakeRectangle(rect, condition, condition, true);
}
bool SelectUnitsByRectangleWithoutWorkers(const RectI& rect) {
    return TakeRectangle(rect, {}, IsSoldier, false);
}
bool SelectUnitsByPolygon(std::span<const Vector2> polygon) { return TakePolygon(polygon, false); }
bool AddSelectUnitsByPolygon(std::span<const Vector2> polygon) { return TakePolygon(polygon, true); }

void SelectAllUnitsOnMap() { PlayerSelection().SetSelection(Entities().OwnSide().Units()); }

void SelectAllUnitsWithoutWorkers() { SelectAll(IsSoldier); }

void SelectAllUnitsWithoutWorkersAndTasks() {
    SelectAll([](const ClientUnit& unit) { return IsSoldier(unit) && !IsOnDuty(unit); });
}

void SelectFleet() {
    SelectFree([](const ClientUnit& unit) { return IsShip(unit) && IsSoldier(unit); },
               [](const ClientUnit& unit) { return !IsOnDuty(unit) && !unit.IsOverheat(); });
}

void SelectAllArmy(bool selectFleet, bool selectPatrol, bool selectHolding, bool selectBombard) {
    SelectFree([=](const ClientUnit& unit) { return IsSoldier(unit) && (selectFleet || !IsShip(unit)); },
               [=](const ClientUnit& unit) {
                   return IsNeedToBeSelected(unit, selectFleet, selectPatrol, selectHolding, selectBombard);
               });
}

void SelectUnitsByRaces(std::span<const RaceEnum> races) {
    SelectAll([=](const ClientUnit& unit) {
        return IsOfRace(unit, races) && IsSoldier(unit) && unit.IsCanSelectable();
    });
}

void SelectUnitsByRacesAndTypes(std::span<const RaceEnum> races, std::span<const int> types) {
    SelectAll([=](const ClientUnit& unit) {
        return IsOfRace(unit, races) && IsOfType(unit, types) && IsSoldier(unit) && unit.IsCanSelectable();
    });
}

void SelectUnitsByTypes(std::span<const int> types) {
    SelectAll([=](const ClientUnit& unit) { return IsOfType(unit, types) && IsSoldier(unit); });
}

void SubSelectUnitsByTypes(std::span<const int> types) {
    PlayerSelection().SetSelection(Where(PlayerSelection().SelectedUnits(),
                                         [=](const ClientUnit& unit) { return IsOfType(unit, types); }));
}

bool IsNeedToBeSelected(const ClientUnit& unit, bool selectFleet, bool selectPatrol, bool selectHolding,
                        bool selectBombard) {
    const bool isFirefly = BattleAct::compareTypeId(unit.Prototype().Id, ScrollType::UNIT_FIREFLY_ID, true);
    if ((IsShip(unit) && !selectFleet) || ClientUnitHelper::IsWorker(unit) || isFirefly || unit.IsOverheat())
        return false;
    switch (unit.TaskType()) {
        case ClientUnitTaskType::Patrol:
            return selectPatrol;
        case ClientUnitTaskType::HoldPosition:
            return selectHolding;
        case ClientUnitTaskType::Bombard:
            return selectBombard;
        default:
            return true;
    }
}

}  // namespace zarn::view::EntitySelectionHelper
