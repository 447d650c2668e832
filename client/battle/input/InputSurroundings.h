#pragma once
#include "client/battle/camera/BattlefieldCamera.h"

// What the handlers ask of the scene and of the player's settings.

namespace zarn::view {

class ClientBattleSide;
class ClientBuilding;
class GroundMarkSet;

/// In degrees. Our maps are all shown with their first row nearest.
inline constexpr int kMapRotation = 0;

BattlefieldCamera& FieldCamera();
Vector3 GroundUnder(Vector2 screenPoint);
/// The nearest cell of the map.
Point2I CellNearest(Vector3 point);
/// The nearest point of the map, in the simulation's units.
Point2I LogicPointNearest(Vector3 point);
/// Those of the last order. Whoever shows a new one clears them first.
GroundMarkSet& OrderMarks();

/// A mana tower that works.
bool IsWardingOffScrolls(const ClientBuilding& building);
/// How far those of a side do, in cells.
float TowerProtectRadius(const ClientBattleSide& side);

bool IsCameraRotationAllowed();
/// A tap on a building of the player's or a friend's sends the selected units there.
bool AreUnitsSentToAllyBuildings();
/// While it is held, a rectangle or a lasso adds to the selection.
bool IsHotkeyPressed();

}  // namespace zarn::view
