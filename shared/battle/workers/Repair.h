#pragma once

// A worker repairs a building or a unit, and its side pays tick by tick.

namespace zarn::inline battle {

enum class TaskEnum : int;
struct Battle;
struct BattleSide;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// Begins the repair, or pauses it when the worker does not face its target any more.
void ThinkRepair(Battle& battle, Unit& un);
void startRepair(Battle& battle, Unit& un);
void processRepair(Battle& battle, Unit& un);
/// Whether it is at its work, and not on the way there.
bool IsRepairing(const Unit& un);

/// The sums after so many ticks of work.
int getRepairLifeAtTick(const Battle& battle, const Dynamic& obj, int tick);
int getRepairPriceAtTick(const Battle& battle, const Dynamic& obj, int tick, int cargoType);

bool areGoldAndLumberEnoughForResources(const Battle& battle, const BattleSide& side, const Dynamic& obj);
/// Whether the repair lacks something that nobody gathers.
bool goldOrLumberNotHarvesting(const Battle& battle, const BattleSide& side, const Dynamic& obj);
bool findPeasantHarvesting(const BattleSide& side, TaskEnum task1, TaskEnum task2);

void tryLowerAircraftForRepair(Battle& battle, Dynamic* obj);
void tryRaiseAircraftAfterRepair(Battle& battle, Dynamic* obj);

}  // namespace UnitAct
}  // namespace zarn::inline battle
