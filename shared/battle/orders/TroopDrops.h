#pragma once

// Reinforcements that come onto the map one after the other.

namespace zarn::inline script {
struct GAIAttackInfo;
}

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct TroopCute;
struct Unit;

namespace SideAct {

/// Brings the next unit of each of the side's drops.
void dropTroopCute(Battle& battle, BattleSide& side);
/// Brings all that are left, and ends the drop.
void dropTroopFast(Battle& battle, BattleSide& side, TroopCute& drop);
/// Gives a new unit to the script's picks that wait for it.
void droppedUnitToPicks(Battle& battle, Unit& un, TroopCute& drop);
/// Sends a new unit along the attack's route.
void cuteUnitToCaravan(Battle& battle, Unit& un, GAIAttackInfo& attack);
/// Completes the picks of an ended drop that no other drop feeds.
void cuteEnded(const Battle& battle, const BattleSide& side, const TroopCute& drop);

void calcRallyPoint(Battle& battle, const BattleSide& side, Building& building, int x, int y);

}  // namespace SideAct
}  // namespace zarn::inline battle
