#pragma once

namespace zarn::inline battle {

enum class HeroSlotStateEnum : int;
struct Battle;
struct BattleSide;
struct UnitType;

// A side has three slots for heroes. A type is active from its purchase until its death and keeps its slot
// afterwards, until another needs it. Those who look for a slot give -1 when there is none.

namespace SideAct {

/// The type's own slot, else the first empty one, else the first whose hero is not active.
int findHeroSlot(const BattleSide& side, const UnitType& type);
/// The slot for a purchase; `slot` is the one that the player asks for, or -1 for any.
int heroSlotAvailable(const Battle& battle, const BattleSide& side, const UnitType& type, int slot);
int findHeroSlotAdventure(const Battle& battle, const BattleSide& side, const UnitType& type);
/// The highest level among the side's barracks that train the type; -1 without any.
int getHeroSlotsMax(const BattleSide& side, const UnitType& type);
/// How many heroes the arena's present stage allows.
int getHeroesAmount(const Battle& battle);

/// Whether the side may have one more hero of the type's tier.
bool heroAvailableByTierCount(const Battle& battle, const BattleSide& side, const UnitType& type);
/// Sets the first free bit from the type's tier on.
int updateHeroSlotsOccupiedMap(const UnitType& type, int occupied);
/// False while a unit of the type is being resurrected.
bool validateResurrectionUnit(const Battle& battle, const UnitType& type);

/// Puts the type into the slot and makes it active. It costs nothing.
void heroEnergyForCreate(Battle& battle, BattleSide& side, UnitType& type, int slot);
void removeHeroDead(BattleSide& side, const UnitType* type);
/// `tick` is when it can come back, or -1.
void removeActiveHero(Battle& battle, BattleSide& side, UnitType& type, HeroSlotStateEnum state, int tick);

}  // namespace SideAct

}  // namespace zarn::inline battle
