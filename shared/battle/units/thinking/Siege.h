#pragma once

// The change between a unit's two states: the weapons finish their rounds and turn to rest, then the unit
// transforms for a fixed time.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

/// `spec` is one UnitStateSpecType: a change of state, or hiding or holding fire.
void giveSiegeModeCommand(Battle& battle, Unit& un, int spec);
/// Marks the change as wanted; it begins with the weapons.
void OrderSiegeTransform(Unit& un);
/// As OrderSiegeTransform, for a unit that stops for it.
void StopForSiegeTransform(Battle& battle, Unit& un);
/// For a unit that has just come to want a change: it holds its fire and begins. Nothing for any other.
void BeginOrderedTransform(Battle& battle, Unit& un);
/// Completes a transform whose time is over, or takes a wanted one to its next stage.
void processSiegeMode(Battle& battle, Unit& un);
/// Starts the transform unless the unit is stunned or still rolling.
void trySiegeTransform(Battle& battle, Unit& un);
void startSiegeTransform(Battle& battle, Unit& un);

// Kinds of unit that change by themselves. Each of these may order a transform.
void verifyGAISiege(Battle& battle, Unit& un);
void verifyDrillOrGhostRiderSiege(Battle& battle, Unit& un);
void verifyGrenadeerSiege(Battle& battle, Unit& un);
void verifySubmarineSiege(Battle& battle, Unit& un);
void verifyAirAimingSiege(Battle& battle, Unit& un);
void verifyAmphibianSiege(Battle& battle, Unit& un);
/// Says whether it ordered one.
bool verifySniperSiege(Battle& battle, Unit& un);
/// Whether a lying sniper has reason to get up.
bool verifySniperStandUp(Battle& battle, Unit& un);

/// Sends a drill that cannot come up where it is to a free cell near its target.
void searchDrillGroundPlace(Battle& battle, Unit& un);
/// As searchDrillGroundPlace, at the edge of a building that it attacks; false without one, or without room
/// there.
bool searchDrillBuAttackPlace(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
