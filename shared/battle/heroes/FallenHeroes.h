#pragma once

// A fallen hero waits among its side's HeroesDead until a scroll brings it back, or until it is bought again.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Unit;

namespace UnitAct {

/// For a hero who begins to die.
void LoseHero(Battle& battle, Unit& un);
/// Ticks for which a scroll can bring it back.
int findHeroResurrectDelay(Battle& battle, const BattleSide& side);

}  // namespace UnitAct

namespace SideAct {

/// Its place among the side's HeroesDead, or -1.
int FindDeadHero(const BattleSide& side, int unTypeId);

}  // namespace SideAct
}  // namespace zarn::inline battle
