#pragma once

// Where a worker can stand to cut a tree. All of these take places off the map too.

namespace zarn::inline battle {

struct Battle;
struct BattleMap;
struct Tree;
struct Unit;

namespace TraceClosestTreeSystem {

Tree* TreeAt(const BattleMap& map, int x, int y);
/// As TreeAt, for one with lumber left.
Tree* StandingTreeAt(const BattleMap& map, int x, int y);
/// The first standing tree that touches the corner, or that lies along a side of the cell.
Tree* findTreeAroundCross(const BattleMap& map, int x, int y);
Tree* findTreeAroundCell(const BattleMap& map, int x, int y);

/// The first tree on the straight way from the worker to the cell.
Tree* FirstTreeOnWay(const Battle& battle, const Unit& un, int x, int y);

bool IsGround(const BattleMap& map, int x, int y, bool cross);
/// Whether nobody else stands there or has reserved it.
bool cellIsFree(const Battle& battle, const Unit& un, int x, int y, bool cross);
/// Whether one of its corners is open ground.
bool treeAccessible(const Battle& battle, const Tree& tree);
bool isTreeAliveAndReachable(const Battle& battle, const Unit& un, const Tree& tree);

}  // namespace TraceClosestTreeSystem
}  // namespace zarn::inline battle
