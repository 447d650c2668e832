#pragma once

// How units put charges on buildings.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct ImplosionSet;
struct Unit;

namespace UnitAct {

/// Takes the nearest building of its orders that nobody works on.
void tryToImplode(Battle& battle, Unit& un);
/// Whether its building still stands; if not, the unit stops.
bool checkImplosion(Battle& battle, Unit& un);
/// For a unit that has arrived: it begins with its building, is done with it, or takes the next.
void WorkOnImplosion(Battle& battle, Unit& un);
void removeImplosionFromSet(Battle& battle, BattleSide& side, ImplosionSet& set, Building& bu);
void clearImplosionTask(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
