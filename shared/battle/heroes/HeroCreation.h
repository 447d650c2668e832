#pragma once

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// Gives a new unit the abilities of its type and enters it among its side's heroes. Without `init` it comes
/// from a building: it has its slot already, and its abilities begin with their cooldown.
void CreateHero(Battle& battle, Unit& un, bool init);

}  // namespace UnitAct

}  // namespace zarn::inline battle
