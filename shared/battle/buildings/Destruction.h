#pragma once

namespace zarn {
struct Entity;
}

namespace zarn::inline battle {

enum class DestroyBuildingEnum : int;
struct Battle;
struct Building;

namespace BuildingAct {

/// Takes a building out of play; the caller has set its Life to -1. It keeps its slot and its id while it
/// dies. The shooter is a unit, a building or a mine.
void destroyBuilding(Battle& battle, Building& bu, DestroyBuildingEnum destroyType, Entity* shooter);
void processDying(Battle& battle, Building& bu);
void eraseBuilding(Battle& battle, Building& bu);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
