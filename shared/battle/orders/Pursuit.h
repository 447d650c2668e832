#pragma once

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// Follows the target of the unit (index 0) or of a weapon (1 for the first), or gives it up. False when the
/// unit has dropped its target, and for a busy worker.
bool checkDestination(Battle& battle, Unit& un, int objIndex);
/// Fires a hero's active ability when it is in reach and faces the target.
void checkDestinationActiveAbility(Battle& battle, Unit& un);
/// What has no life, such as a point or a tree, is always alive.
bool objAlive(const Battle& battle, const Dynamic& obj);

}  // namespace UnitAct
}  // namespace zarn::inline battle
