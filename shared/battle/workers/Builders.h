#pragma once

// Who is sent to build or repair. The object is a plan, a building or a unit; areas are cells, bounds
// included.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Dynamic;
struct Unit;
enum class TaskEnum : int;

namespace BuildingAct {

/// Sends a worker unless one is on its way.
void callForBuilder(Battle& battle, Dynamic& obj, const Unit* exceptThisUnit);
void callForBuilder(Battle& battle, Dynamic& obj, TaskEnum task, const Unit* exceptThisUnit, int buX, int buY,
                    int buXTo, int buYTo);
/// Forgets called workers that will not come, and says whether none is left.
bool isBuilderAvailable(Battle& battle, Dynamic& obj);
void sendBuilderToBuilding(Battle& battle, Dynamic& obj, Unit& un, TaskEnum task, int buX, int buY, int buXTo,
                           int buYTo);
/// The worker will not come to its target, and another is called.
void removePeasantFromCalledList(Battle& battle, Unit& un);

Unit* findPeasantAvailableForRepairInRadius(Battle& battle, const BattleSide& side,
                                            const Unit* exceptThisUnit, int buX, int buY, int buXTo,
                                            int buYTo);
/// `radius` is -1 for no limit; `priorityLess` above 0 takes only workers whose work is worth less.
Unit* findPeasantAvailableInRadius(Battle& battle, const BattleSide& side, const Unit* exceptThisUnit,
                                   int buX, int buY, int buXTo, int buYTo, int radius, bool harvestersOnly,
                                   int priorityLess);
/// What its work is worth: 0 none, 1 lumber, 2 gold, 3 any other.
int peasantTaskPriority(const Battle& battle, const Unit& un);
/// What is lost by taking it from its work; the lowest goes first.
int peasantToBuilderPriority(const Battle& battle, const Unit& un, bool newBuilderPriority);
/// The two exchange their harvest.
void switchPeasants(Battle& battle, Unit& builder, Unit& peasantToReplaceBuilder);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
