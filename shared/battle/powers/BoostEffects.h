#pragma once

namespace zarn::inline battle {

enum class ActEnum : int;
struct Battle;
struct BattleSide;

namespace SideAct {

/// Changes the side's rule types by one act of a boost. `target` is a category of units, or 10 for all.
void ApplyBoostAct(Battle& battle, BattleSide& side, ActEnum act, int target, int effect);
void UndoBoostAct(Battle& battle, BattleSide& side, ActEnum act, int target);

}  // namespace SideAct
}  // namespace zarn::inline battle
