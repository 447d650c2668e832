#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleAlliance;
struct BattleSide;
struct BuildingLevelType;
struct BuildingType;
struct Unit;

// What a side has and may have. Gold and lumber are set by BattleSide::calcGold and calcLumber.

namespace SideAct {

bool isSpectator(const Battle& battle, const BattleSide& side);
/// Whether the view hears of the side's money, mana and heroes: it is the own side, or that is the spectator.
bool IsShown(const Battle& battle, const BattleSide& side);
bool isPlayer(const BattleSide& side);
/// The side itself, except for one that holds an arena player's units until their stage begins: that player
/// feeds them, and his results tell what they do.
BattleSide& PlayerOf(const Battle& battle, BattleSide& side);

/// Adds to what the side has. Mana may grow beyond its maximum.
void grantGold(Battle& battle, BattleSide& side, int gold, int lumber, int mana, bool isFromChest);
/// The caller has made sure that the side has that much.
void Pay(Battle& battle, BattleSide& side, int gold, int lumber);
/// Unlike a grant it does not count as income.
void Refund(Battle& battle, BattleSide& side, int gold, int lumber);

// Food
/// Adds up the food supply anew.
void setSideFood(Battle& battle, BattleSide& side);
/// Notes in the side's achievements how much food it could have at best.
void setSideFoodMaxPossible(Battle& battle, BattleSide& side);
void initiateFoodSupplyBonusForAlliance(Battle& battle, const BattleAlliance& alliance);
void calcUpkeep(Battle& battle, BattleSide& side);

// Mana
void regenerateMana(Battle& battle, BattleSide& side);
/// After towers or wells have changed, or mana was spent: works out the maximum and the rate anew.
void initiateManaRegenerationForAlliance(Battle& battle, const BattleAlliance& alliance);
void initiateManaRegenerationForSide(Battle& battle, BattleSide& side);
/// Tells the view of the side's mana, if the side is shown.
void ShowMana(Battle& battle, const BattleSide& side);

// What may be built
/// Whether the side has the buildings that a level requires, and not yet too many of that level.
bool verifyContribution(const Battle& battle, const BattleSide& side, const BuildingLevelType& level,
                        const BuildingType& type);
/// Whether its best headquarters allows one more building of that level.
bool verifyBarracksAmount(const Battle& battle, const BattleSide& side, const BuildingLevelType& level,
                          const BuildingType& type);
/// Tells the view how many barracks and factories the side may have.
void addCommandSideBarracks(Battle& battle, const BattleSide& side);

/// Enters a worker among its side's idle ones, or takes it out.
void updateLazyPeasant(Battle& battle, Unit& unit);

}  // namespace SideAct

}  // namespace zarn::inline battle
