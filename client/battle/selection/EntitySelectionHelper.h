#pragma once
#include <functional>
#include <optional>

#include "client/battle/entities/ClientEntity.h"
#include "client/battle/selection/UnitSelection.h"
#include "core/geometry/RectI.h"

namespace zarn::inline battle {
enum class RaceEnum : int;
}

namespace zarn::view {

/// What lies under a finger.
struct PickedEntity {
    ClientEntity* Entity = nullptr;  // none for the ground
    Vector3 Point{0};
};

/// Finds entities by where they are on the screen, and makes selections of the player's units.
namespace EntitySelectionHelper {

using ConditionSelectionDelegate = std::function<bool(const ClientUnit&)>;
using PolygonCheckerDelegate = std::function<bool(Vector2)>;

/// A unit whose point is near goes before all that lies under the finger. Of that it is what the selection
/// can do most with. None for the sky.
std::optional<PickedEntity> TryGetEntity(Vector2 gesturePosition);
/// Null for the ground.
ClientEntity* EntityAt(Vector2 point);
/// Of any side, and whatever else is there.
bool IsAnyUnitAt(Vector2 point);
/// Null unless it is the player's.
ClientUnit* GetUnitByPoint(Vector2 point);
/// The middle of its body, for taps and shapes.
Vector2 EntityPositionToScreenPoint(const ClientUnit& unit);

// A shape too small to be one counts as a tap. All say whether they have found anybody; if not, those that do
// not add clear the selection. An empty condition takes all.
std::vector<ClientUnit*> GetSelectionUnits(const ConditionSelectionDelegate& condition,
                                           const PolygonCheckerDelegate& polygonChecker, bool force);
bool SelectUnits(const ConditionSelectionDelegate& condition, const PolygonCheckerDelegate& polygonChecker,
                 bool add, bool force);
bool SelectUnitsByRectangle(const RectI& rect, const ConditionSelectionDelegate& condition = {});
bool AddSelectUnitsByRectangle(const RectI& rect, const ConditionSelectionDelegate& condition = {});
bool SelectUnitsByRectangleWithoutWorkers(const RectI& rect);
bool SelectUnitsByPolygon(std::span<const Vector2> polygon);
bool AddSelectUnitsByPolygon(std::span<const Vector2> polygon);

// From the whole map; only the first and the last take workers.
void SelectAllUnitsOnMap();
void SelectAllUnitsWithoutWorkers();
void SelectAllUnitsWithoutWorkersAndTasks();
// Of these two, those who are selected stay so if nobody is free.
void SelectFleet();
void SelectAllArmy(bool selectFleet, bool selectPatrol, bool selectHolding, bool selectBombard);
void SelectUnitsByRaces(std::span<const RaceEnum> races);
void SelectUnitsByRacesAndTypes(std::span<const RaceEnum> races, std::span<const int> types);
void SelectUnitsByTypes(std::span<const int> types);
/// Of those that are selected.
void SubSelectUnitsByTypes(std::span<const int> types);

bool IsNeedToBeSelected(const ClientUnit& unit, bool selectFleet, bool selectPatrol, bool selectHolding,
                        bool selectBombard);

}  // namespace EntitySelectionHelper

}  // namespace zarn::view
