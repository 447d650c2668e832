#pragma once

namespace zarn::inline battle {

enum class TaskEnum : int;
struct Battle;
struct Unit;

namespace UnitAct {

/// Changes nothing while a hero's active ability holds the task.
void setUnTask(Battle& battle, Unit& un, TaskEnum task);
/// `task` is a UnitTaskType.
void setUnTaskVisual(Battle& battle, Unit& un, int task);
/// Tells the view once that the unit has come to rest.
void processUnIdle(Battle& battle, Unit& un, bool moving);

}  // namespace UnitAct
}  // namespace zarn::inline battle
