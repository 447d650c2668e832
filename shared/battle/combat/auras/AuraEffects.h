#pragma once
#include <array>

// What auras do to the unit or building that is under them.

namespace zarn::inline battle {

struct AuraType;
struct Battle;
struct Building;
struct Dynamic;
struct UnderAura;
struct Unit;
enum class UnitOccupationEnum : int;

namespace UpdateAuraEffectsSystem {

/// Takes the effects of one type off and puts those of the other on, until `tick`.
void updateAuraEffects(Battle& battle, Dynamic& dyn, const AuraType* auraRemove, const AuraType* auraAdd,
                       bool ally, int tick);

/// Puts on what its auras withhold from a site: when they end, they take those effects off as well.
void CatchUpOnCompletion(Battle& battle, Building& bu);

/// Takes off what its auras do only in the layer where it was before, and puts on what they do in the new
/// one.
void CatchUpOnLayer(Battle& battle, Unit& un, UnitOccupationEnum before);

/// By WeaponDamageTypeEnum.
using DamageByType = std::array<int, 5>;
/// What its auras deal it in each tick, before armour.
DamageByType DamageOverTime(const Dynamic& dyn);

}  // namespace UpdateAuraEffectsSystem

namespace ProcessUnderAurasSystem {

/// Once a tick: auras end, and damage over time is dealt. True when the object has died of it.
bool processUnderAuras(Battle& battle, Dynamic& dyn);
/// Takes the effects off if the entry's last tick was the one before.
void trySwitchOffAura(Battle& battle, Dynamic& dyn, UnderAura& underAura);

}  // namespace ProcessUnderAurasSystem
}  // namespace zarn::inline battle
