#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Unit;

// Which unit does what in a tick, and in which order. What they do is said in units/.

namespace BattleAct {

void unitsThink(Battle& battle);
void unitThinkNew(Battle& battle, BattleSide& side, Unit* un);
/// For all but planes that can fly.
void unitThinkGround(Battle& battle, Unit& un);
void unitThinkAir(Battle& battle, Unit& un);
/// Finds out who sees the unit, on every fourth tick.
void checkUnitVisibility(Battle& battle, Unit& un, bool isGroundUnit);

void unitsRotateAndMove(Battle& battle);
/// Those of buildings, too.
void weaponsRotate(Battle& battle);

}  // namespace BattleAct

}  // namespace zarn::inline battle
