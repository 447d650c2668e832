#pragma once

// How units work off their orders to lay mines.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct MineLaying;
struct MineLayingSet;
struct Unit;

namespace UnitAct {

/// Takes the nearest free mine of its orders.
void tryToLayMine(Battle& battle, Unit& un);
/// Whether the cell can still take the mine; if not, the unit stops.
bool checkMineLaying(Battle& battle, Unit& un);
/// For a miner that has arrived: it begins to lay its mine, or has done so.
void WorkOnMineLaying(Battle& battle, Unit& un);

void removeMineLayingFromSet(Battle& battle, BattleSide& side, MineLayingSet* set, MineLaying& lay);
/// Pays back the mines that are left in the order.
void removeMinesFromLayingSet(Battle& battle, BattleSide& side, MineLayingSet& set);
/// Whether it has any order.
bool isMineLayingSetsFull(const Battle& battle, const Unit& un);
void clearMineLayingCurr(Battle& battle, Unit& un);
void clearMineLayingTask(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
