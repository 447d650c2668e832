#pragma once

// The traps and spikes that scrolls leave on the map.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// The first trap that the step sets off strikes the unit. The places are in logic units.
void findTrapsToBeDamaged(Battle& battle, Unit& un, int xOld, int yOld, int xNew, int yNew);
/// Once a tick: traps end.
void processScrollTraps(Battle& battle);

}  // namespace UnitAct
}  // namespace zarn::inline battle
