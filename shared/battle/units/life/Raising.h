#pragma once

// Units that rise: they hold their cell at once and act only when their time has come.

namespace zarn::inline battle {

enum class UnitPreCreateTypeEnum : int;
struct Aura;
struct AuraType;
struct Battle;
struct BattleSide;
struct Corpse;
struct Unit;
struct UnitType;

namespace UnitAct {

/// Raises a unit where `unOld` died or, without one, where the corpse lies. With a `lifeTime` it fades away.
void raiseUnit(Battle& battle, Unit* unOld, Corpse* corpse, UnitType& unType, BattleSide& side, int lifePerc,
               int lifeTime, int raiseDuration, UnitPreCreateTypeEnum preCreateType);
/// As raiseUnit, for the side of an aura, with the life and the times that it gives.
void RaiseUnderAura(Battle& battle, Unit* unOld, Corpse* corpse, UnitType& unType, const Aura& aura);
/// Makes a mirror image within `radius` of the unit, as near to the point as there is room; all in logic
/// units.
void cloneUnit(Battle& battle, Unit& unOld, BattleSide& side, int x, int y, int radius, AuraType& aura,
               int raiseDuration, UnitPreCreateTypeEnum preCreateType);
/// The aura under which the dying unit will rise again.
Aura* rebornAura(Battle& battle, const Unit& un);

void HoldCellWhileRising(Battle& battle, Unit& preUn);
/// Whether a unit of that side whose time has come can enter the battle.
bool HasRoomForRisen(const Battle& battle, const BattleSide& side);
/// Makes it a unit like any other, where it stands.
void CompleteRisenUnit(Battle& battle, BattleSide& side, Unit& preUn);
/// Once a tick: those whose time has come enter the battle.
void processResurrections(Battle& battle);

}  // namespace UnitAct
}  // namespace zarn::inline battle
