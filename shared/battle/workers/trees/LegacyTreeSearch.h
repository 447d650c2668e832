#pragma once

// The first generation of the tree search, which counts the free cells around a tree.

namespace zarn::inline battle {

struct Battle;
struct BattleMap;
struct Tree;
struct Unit;

namespace TraceClosestTreeSystem {

/// Crowded: one cell beside it is free, or it has enough workers.
enum class TreeRoom { None, Crowded, Free };
TreeRoom isTreeAliveAndReachable(const BattleMap& map, const Unit& un, const Tree& tree);

/// The nearest free tree around a cell.
Tree* FindNextTreeBySnail(const Battle& battle, const Unit& un, int xFrom, int yFrom);
/// Walks along the wood both ways from the tree; none when neither way leads to a free one.
Tree* findClosestReachableTreeByGoAround(const Battle& battle, const Unit& un, Tree& tree, int orientAtTree,
                                         bool takeTargetIfOccupied);
/// Gives the tree itself when it finds no better.
Tree* findClosestReachableTreeBySnail(const Battle& battle, const Unit& un, Tree& tree,
                                      bool takeTargetIfOccupied);

}  // namespace TraceClosestTreeSystem
}  // namespace zarn::inline battle
