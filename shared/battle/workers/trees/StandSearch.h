#pragma once

namespace zarn::inline battle {

struct Battle;
struct CellArea;
struct Tree;
struct Unit;

namespace TraceClosestTreeSystem {

/// Looks in widening rings around the area for a free place at the edge of a wood, and gives the tree beside
/// the best place of the first ring that has any.
Tree* FindTreeByStand(Battle& battle, const Unit& un, const CellArea& target);

}  // namespace TraceClosestTreeSystem
}  // namespace zarn::inline battle
