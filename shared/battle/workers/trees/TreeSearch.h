#pragma once

// Which tree a worker cuts. There are three generations of the search, and the battle's version picks one.
// All give none when they find no tree.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Tree;
struct Unit;

namespace TraceClosestTreeSystem {

/// For a worker that was ordered to that tree.
Tree* findClosestReachableTree(Battle& battle, Unit& un, Tree& tree, bool takeTargetIfOccupied);
/// For a new worker on its way to the cell.
Tree* findTreeByRallyPoint(Battle& battle, Unit& un, int x, int y);
/// For a worker that goes back to its harvest.
Tree* returnToMainTree(Battle& battle, Unit& un, Dynamic* obj);
Tree* FindTreeForIdleWorker(Battle& battle, Unit& un);
/// Around the object, or in the oldest generation around the cell.
Tree* findNextTree(Battle& battle, Unit& un, int xFrom, int yFrom, Dynamic* dynFrom);

/// Around the tree or the storage that the worker remembers.
Tree* findNextTreeRefactored(Battle& battle, Unit& un);
/// Around the storages near the worker.
Tree* findClosestTreeByBuildings(Battle& battle, Unit& un);
/// Beside the free place that is nearest to the object.
Tree* findNextTree(Battle& battle, Unit& un, Dynamic* dynFrom);

}  // namespace TraceClosestTreeSystem
}  // namespace zarn::inline battle
