#pragma once

namespace zarn::inline battle {

enum class SourceUnitActionEnum : int;
struct Battle;
struct Unit;

namespace UnitAct {

/// Notes in the battle's history what the unit did, and what its side had then.
void LogUnitAction(Battle& battle, const Unit& un, SourceUnitActionEnum action);

}  // namespace UnitAct

}  // namespace zarn::inline battle
