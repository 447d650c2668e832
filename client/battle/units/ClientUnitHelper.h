#pragma once

#include <span>

#include "client/battle/units/ClientUnit.h"

namespace zarn::view::ClientUnitHelper {

inline bool IsWorker(const ClientUnit& unit) { return unit.Prototype().Type == UnitTypeEnum::PEASANT; }
inline bool IsWater(const UnitType& type) { return type.Category == UnitCategoryEnum::SHIP; }
inline bool IsGround(const ClientUnit& unit) {
    return unit.Prototype().Category == UnitCategoryEnum::INFANTRY ||
           unit.Prototype().Category == UnitCategoryEnum::VEHICLE;
}
inline bool IsAir(const ClientUnit& unit) { return unit.Prototype().Category == UnitCategoryEnum::AIRCRAFT; }
inline bool IsAirAndFlying(const ClientUnit& unit) { return IsAir(unit) && !unit.IsGrounded(); }
inline bool IsTerrainFollowing(const UnitType& type, const UnitStateType& state) {
    return state.Altitude == 0 || type.Helicopter();
}

struct Placement {
    Vector3 Position;
    std::optional<Vector3> Orientation;  // none where the ground does not tilt it
    int SurfaceLayer = 0;
};

/// Puts a point on the ground, or as high as such a unit flies. Slopes tilt it only a little.
Placement CalculatePosition(const UnitType& type, const UnitStateType& state, Vector3 position);
/// The height at an altitude in logic units, but never below the ground.
float CalculateAltitude(Vector3 position, float altitude);

inline bool HasWorkers(std::span<ClientUnit* const> units) {
    return std::ranges::any_of(units, [](const ClientUnit* unit) { return IsWorker(*unit); });
}
/// Null for no units.
ClientUnit* FindCentralUnit(std::span<ClientUnit* const> units);
std::vector<ClientUnit*> SelectUnitsByRace(std::span<ClientUnit* const> units,
                                           std::span<const RaceEnum> races);
/// Whether two types among them can be told to keep pace with each other.
bool IsSelectedGroopCanMoveWithSameSpeed(std::span<ClientUnit* const> selected);

inline int GetMinimumRequiredEnergy(const ClientUnit& unit) { return unit.PrototypeState().EnMax; }
inline bool IsEnergyBarIndicatorRequired(const ClientUnit& unit) {
    return unit.Energy() != ClientUnit::kNoEnergy && unit.Energy() < unit.PrototypeState().EnMax;
}
inline bool IsHideIndicatorRequired(const ClientUnit& unit) {
    return unit.IsInSpecialMode() && !unit.IsInForest();
}
inline bool IsUnitBomberCanTargeting(const ClientUnit& unit) { return unit.IsEnoughEnergy(); }
/// Null for one that cannot shoot at the ground.
const WeaponType* GetBombardWeaponType(const ClientUnit& unit);

}  // namespace zarn::view::ClientUnitHelper
