#pragma once

// How workers found their trees before they remembered their wood. The first generation of the search counts
// the free cells around a tree, the second one looks for a free place beside it.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Tree;
struct Unit;

/// Each answers as its namesake in TreeSearch.h.
namespace LegacyTreeSearch {

Tree* findClosestReachableTree(Battle& battle, Unit& un, Tree& tree, bool takeTargetIfOccupied);
Tree* findTreeByRallyPoint(Battle& battle, Unit& un, int x, int y);
Tree* returnToMainTree(Battle& battle, Unit& un, Dynamic* obj);
Tree* FindTreeForIdleWorker(Battle& battle, Unit& un);
Tree* findNextTree(Battle& battle, Unit& un, int xFrom, int yFrom, Dynamic* dynFrom);

/// The nearest tree around a cell that has room for one more worker.
Tree* FindNextTreeBySnail(const Battle& battle, const Unit& un, int xFrom, int yFrom);

}  // namespace LegacyTreeSearch
}  // namespace zarn::inline battle
