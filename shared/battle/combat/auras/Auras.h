#pragma once

// How auras get onto units and buildings. `ally` chooses the effects for friends; a `tick` is the last one.

namespace zarn::inline battle {

enum class AuraTargetEnum : int;
struct AuraType;
struct Battle;
struct BattleSide;
struct Dynamic;
struct Unit;

namespace AddAuraSystem {

void addAura(Battle& battle, Dynamic& dyn, AuraType& auraType, bool ally, int tick);
/// Tells the view that the aura's mark comes or goes.
void ShowBuff(Battle& battle, const Dynamic& dyn, const AuraType& auraType, bool ally, bool isOn);
bool isUnitForAuraEffect(const Battle& battle, const Dynamic& dyn, AuraTargetEnum target);
bool isUnitHasAirOccupation(const Unit& un);

}  // namespace AddAuraSystem

namespace ProcessAurasSystem {

/// Once a tick: the auras that lie on the map end, or act on what is in them.
void processAuras(Battle& battle);
/// Lays the aura for `interval` ticks on everything around the point, which is in logic units.
void findUnitsForAura(Battle& battle, const BattleSide& side, AuraType& auraType, int x, int y, int interval);

}  // namespace ProcessAurasSystem

namespace UnitAct {

/// Lays the aura for `duration` ticks on the friendly units around its owner.
void protectWithAura(Battle& battle, Dynamic& owner, AuraType& aura, int duration);
/// Renews the aura that a hero or building spreads.
void protectWithAuras(Battle& battle, Dynamic& owner);
void dispelHostileUnderAuras(Battle& battle, Dynamic& dyn);

}  // namespace UnitAct
}  // namespace zarn::inline battle
