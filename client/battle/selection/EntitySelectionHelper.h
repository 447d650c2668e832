#pragma once
#include <functional>
#include <optional>

#include "client/battle/entities/ClientEntity.h"
#include "client/battle/selection/UnitSelection.h"
#include "core/geometry/RectI.h"

namespace zarn {
class Camera;
}

namespace zarn::inline battle {
enum class RaceEnum : int;
}

namespace zarn::view {

/// What lies under a finger.
struct PickedEntity {
    ClientEntity* Entity = nullptr;  // none for the ground
    Vector3 Point{0};
};

/// A unit or the ground that is pressed is meant, however far units walk until the finger is lifted.
class PressedPlace {
 public:
    void Press(Vector2 point);
    /// Whether a unit was pressed just there, which still lives and can be seen.
    bool WasUnitAt(Vector2 point) const;
    /// Whatever else was pressed is looked for anew.
    std::optional<PickedEntity> Pick() const;

 private:
    ClientUnit* Unit() const;

    Vector2 m_point{0};
    std::optional<Vector3> m_ground;
    std::optional<ClientEntityReference> m_unit;
};

/// Finds entities by where they are on the screen, and makes selections of the player's units.
namespace EntitySelectionHelper {

using ConditionSelectionDelegate = std::function<bool(const ClientUnit&)>;
using PolygonCheckerDelegate = std::function<bool(Vector2)>;

/// A unit whose feet are near the point goes before all that the ray meets. A comrade who covers those feet
/// goes before him, and so does an enemy if soldiers are selected. Of the rest it is the one that the
/// selection can do most with. Soldiers whom a building hides do not count. None for the sky.
std::optional<PickedEntity> TryGetEntity(Vector2 gesturePosition);
/// Only of those that are meant, whatever stands before them; null for none.
ClientEntity* PickAmong(const std::function<bool(const ClientEntity&)>& isMeant, Vector2 point);
/// Null unless it is the player's.
ClientUnit* GetUnitByPoint(Vector2 point);
Vector2 EntityPositionToScreenPoint(const Camera& camera, const ClientEntity& entity);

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
