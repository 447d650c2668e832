#pragma once
#include <limits>

// Which tree a worker cuts. All give none when they find no tree. In older battles LegacyTreeSearch.h
// answers.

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
/// Around what the worker remembers; in older generations around the object or the cell.
Tree* findNextTree(Battle& battle, Unit& un, int xFrom, int yFrom, Dynamic* dynFrom);

// What the second generation does, too

/// In cells: how far from a worker his storages count.
inline constexpr int kMillReach = 20, kHqReach = 15;
inline constexpr int kAnywhere = std::numeric_limits<int>::max();

/// Beside the free place that is nearest to the object.
Tree* findNextTree(Battle& battle, Unit& un, Dynamic* dynFrom);
/// Around the worker's storages. `treeReach` says how far a tree may be from its storage.
Tree* findClosestTreeByBuildings(Battle& battle, Unit& un, int hqReach = kHqReach, int treeReach = kAnywhere);

}  // namespace TraceClosestTreeSystem
}  // namespace zarn::inline battle
