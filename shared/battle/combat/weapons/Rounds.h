#pragma once

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// One tick of a weapon that is firing: it may begin a round, and a shot may leave. The weapon of a hero's
/// passive ability, or of the reaper's while it `sweeps`, can fire in its place.
void FireWeapon(Battle& battle, Unit& un, int index, bool sweeps);

}  // namespace UnitAct

}  // namespace zarn::inline battle
