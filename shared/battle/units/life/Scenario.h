#pragma once

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// A unit's first step in every tick: the stages of its dying, or the rounds of its weapons.
void processScenario(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
