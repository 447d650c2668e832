#pragma once
#include "platform/values/Ref.h"

// A unit's first and last moments. Between them stands CreateUnitSystem, which puts it on the map.

namespace zarn::inline battle {

enum class UnitPreCreateTypeEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct Dynamic;
struct Unit;
struct UnitType;

namespace UnitAct {

/// Makes a unit that is not yet on the map; absent when the side is full. The unit of a scroll takes no slot,
/// so the caller has to keep it.
Ref<Unit> preCreateUnit(Battle& battle, BattleSide& side, UnitType& unType, int x, int y, int dx, int dy,
                        UnitPreCreateTypeEnum preCreateType);
/// Where a new unit looks when nothing says so; it differs from one to the next.
int CalcAnyOrient(const Battle& battle, const Unit& un);
/// `bu` is the building that it comes out of.
void addCommandUnitCreate(Battle& battle, Unit& un, Building* bu);

/// Both take the content of a side's slot. A dying unit is not alive, and not yet erased.
bool isUnitNotAlive(const Unit* un);
bool isUnitErased(const Unit* un);
/// Whether the view knows of it. Objects other than units, buildings and walls count as known.
bool objCreatedOnClient(const Dynamic& obj);

void eraseUnit(Battle& battle, Unit& un, bool cleanFromMap);
/// Takes it out of the cells, and their reservations with it.
void cleanUnitFromMap(Battle& battle, Unit& un);
void addCommandUnitErase(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
