#pragma once

// Who is sent to build or repair. The object is a plan, a building or a unit, and the area is its cells.

namespace zarn::inline battle {

enum class TaskEnum : int;
struct Battle;
struct BattleSide;
struct CellArea;
struct Dynamic;
struct Unit;

namespace BuildingAct {

/// Sends a worker unless one is on its way.
void callForBuilder(Battle& battle, Dynamic& obj, const Unit* exceptThisUnit);
void callForBuilder(Battle& battle, Dynamic& obj, TaskEnum task, const Unit* exceptThisUnit,
                    const CellArea& area);
/// Forgets called workers that will not come, and says whether none is left.
bool isBuilderAvailable(Battle& battle, Dynamic& obj);
void sendBuilderToBuilding(Battle& battle, Dynamic& obj, Unit& un, TaskEnum task, const CellArea& area);
/// The worker will not come to its target, and another is called.
void removePeasantFromCalledList(Battle& battle, Unit& un);

/// The nearest one, however far.
Unit* findPeasantAvailableForRepairInRadius(Battle& battle, const BattleSide& side,
                                            const Unit* exceptThisUnit, const CellArea& area);
/// An idle one, else the one that loses least. `radius` is -1 for no limit; `priorityLess` above 0 takes only
/// workers whose work is worth less.
Unit* findPeasantAvailableInRadius(Battle& battle, const BattleSide& side, const Unit* exceptThisUnit,
                                   const CellArea& area, int radius, bool harvestersOnly, int priorityLess);
/// What its work is worth: 0 none, 1 lumber, 2 gold, 3 any other.
int peasantTaskPriority(const Battle& battle, const Unit& un);
/// What is lost by taking it from its work; the lowest goes first.
int peasantToBuilderPriority(const Battle& battle, const Unit& un, bool newBuilderPriority);
/// The two exchange their harvest.
void switchPeasants(Battle& battle, Unit& builder, Unit& peasantToReplaceBuilder);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
