#pragma once

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// What a unit on the ground or the water decides in the tick that its Think names.
void think(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
