#pragma once

namespace zarn::inline battle {

struct Ability;
struct Battle;
struct BattleSide;
struct Unit;

namespace UnitAct {

/// Ends the task of the active ability.
void cleanHeroActiveAbilityObj(Battle& battle, Unit& un);
/// Once a tick: tells of the abilities whose time has just run out.
void processDisablingHeroAbilities(Battle& battle, Unit& un);

/// One step of the reaper's active ability; true while it is busy with it.
bool reaperActivatingOld(Battle& battle, Unit& un);
bool reaperActivatingNew(Battle& battle, Unit& un);
/// Whether enough enemies stand around the chief.
bool verifyOrcChiefPassiveAbility(Battle& battle, Unit& un);
/// Whether its passive ability makes its shots quicker and truer.
bool IsInFrenzy(const Battle& battle, const Unit& un);
/// For a hero with an aura, between two ticks on which auras spread.
bool IsHeroAuraOn(const Battle& battle, const Unit& un);
/// Switches the aura on until the active ability is ready again.
void StartAlchemistAura(Battle& battle, Unit& un);

// Both tell the view and write the battle's history.
void addCommandHeroAbilityActiveSpend(Battle& battle, Unit& un, bool sendActivateCommand);
void addCommandHeroAbilityPassiveActivate(Battle& battle, Unit& un, Ability& passive);

/// With `init` the hero takes a slot of the side first.
void refreshHeroSlotOnClient(Battle& battle, BattleSide& side, Unit& un, bool init);
void putHeroToAchievements(Battle& battle, BattleSide& side, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
