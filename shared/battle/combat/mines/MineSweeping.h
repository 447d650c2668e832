#pragma once

namespace zarn::inline battle {

struct Battle;
struct Mine;
struct Unit;

namespace UnitAct {

/// Whether its kind finds mines of that kind.
bool CanDetect(const Unit& un, const Mine& m);
/// Notes the enemy's mines around the unit, and sends it to the nearest.
void detectMines(Battle& battle, Unit& un);
/// Whether the mine that it goes for is still there; if not, the unit stops.
bool checkMineDetected(Battle& battle, Unit& un);
/// For a unit that has arrived: it begins to remove its mine, or has done so.
void WorkOnMineDetected(Battle& battle, Unit& un);
void clearMineDetected(Battle& battle, Unit& un);
void clearMineDetectingTask(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
