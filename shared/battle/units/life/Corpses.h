#pragma once

namespace zarn::inline battle {

struct Aura;
struct Battle;
struct BattleSide;
struct Corpse;
struct Unit;

namespace UnitAct {

void createCorpse(Battle& battle, Unit& un);
void removeCorpse(Battle& battle, Corpse& corpse);
/// Frees the cell that the corpse took when a necromancer chose it.
void cleanCorpseFromMap(Battle& battle, Corpse& corpse);
/// Ends the claim of the necromancer who has chosen it.
void ReleaseCorpse(Battle& battle, Corpse& corpse);
void addCorpseToHash(Battle& battle, Corpse& corpse);
void eraseCorpseFromHash(Battle& battle, Corpse& corpse);

/// Once a tick: corpses decay, skeletons grow, and the fog hides or shows them.
void processCorpses(Battle& battle);

/// A necromancer's ritual has reached the corpse: a skeleton begins to grow from it.
void corpseRitualToRaising(Battle& battle, Corpse& corpse);
void processRaisingSkeletonLife(Battle& battle, Corpse& corpse);
void raiseCorpse(Battle& battle, BattleSide& side, Corpse& corpse);

/// The nearest corpse within `radius` cells that the necromancer can get at and raise, in those squares of
/// the hash.
Corpse* findCorpseToRaiseInHashSight(Battle& battle, Unit& un, int radius, int hX1, int hY1, int hX2,
                                     int hY2);
/// Raises all corpses under the aura for its side.
void findCorpsesToRaiseByDeathQueen(Battle& battle, const Aura& area);

}  // namespace UnitAct
}  // namespace zarn::inline battle
