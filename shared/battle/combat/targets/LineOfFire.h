#pragma once

namespace zarn::inline battle {

struct Battle;
struct Dynamic;

namespace CheckAndCalc {

/// Whether the line from a unit or building to its target stays over water.
bool traceTarget(const Battle& battle, const Dynamic& subj, const Dynamic& obj);
/// Whether the point at that offset in a cell of the shore is covered by the water of the cells beside it.
bool traceShoreCellPrecisely(const Battle& battle, int x, int y, int dx, int dy, bool generously);

}  // namespace CheckAndCalc
}  // namespace zarn::inline battle
