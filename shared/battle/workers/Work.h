#pragma once

// Giving work to a worker and taking it away. A unit's Task is what it does now; the Task of its PeasantInfo
// is the harvest that it goes back to.

namespace zarn::inline battle {

enum class TaskEnum : int;
struct Battle;
struct BattleSide;
struct Dynamic;
struct PeasantInfo;
struct Unit;

namespace UnitAct {

/// The worker's part of a thought, once it has arrived.
void thinkPeasant(Battle& battle, Unit& un);
/// An idle worker looks for a gold mine or a tree.
void thinkLazyPeasant(Battle& battle, Unit& un);

/// Gives it the work that the object calls for, without moving it; false when there is none.
bool setPeasantTask(Battle& battle, Unit& un, Dynamic* obj, int objX, int objY, bool saveObj);
/// Changes the harvest that it goes back to.
void setPeasantTask(Battle& battle, BattleSide& side, Unit& un, PeasantInfo& peasant, TaskEnum task);
/// As setPeasantTask, together with its place.
void switchPeasantTask(Battle& battle, Unit& un, PeasantInfo& peasant, TaskEnum task, Dynamic* obj, int objX,
                       int objY);
/// It has no harvest to go back to any more.
void setPeasantTaskWait(Battle& battle, Unit& un, PeasantInfo& peasant);

/// Heads it for the nearest cell of its target; false when that is nothing with cells to work at.
bool setUnObjXYForPeasant(Battle& battle, Unit& un);
/// Makes the object its target and heads it there, for (x, y) where the above fails.
void SendPeasantTo(Battle& battle, Unit& un, Dynamic& obj, int x, int y);
/// Gives it the work at the mine or tree, and sends it there.
void SendPeasantToHarvest(Battle& battle, Unit& un, Dynamic& obj, int x, int y);
/// Has it turn to its target; true once it faces that.
bool TurnToWork(const Battle& battle, Unit& un);
void checkDestinationPeasant(Battle& battle, Unit& un);

/// It still knows its harvest afterwards.
void stopPeasant(Battle& battle, Unit& un);
/// A worker that walks through others needs a cell of its own when it is told to stop.
void stopPeasantOnMineralWalk(Battle& battle, Unit& un);
void cleanPeasantObjTrace(Battle& battle, Unit& un, TaskEnum taskNew, TaskEnum taskOld);

}  // namespace UnitAct
}  // namespace zarn::inline battle
