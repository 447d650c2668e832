#pragma once

// Boosts that replace a lost headquarters or lost supply buildings for nothing.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct BoostType;
struct Building;
struct BuildingType;

namespace SideAct {

// The headquarters rises on its old place and is upgraded level by level.
/// Whether one is lost, none was replaced yet, and no building or wall stands on its place.
bool CanRedeployHQ(const Battle& battle, const BattleSide& side);
void activateBoostRedeployHQ(Battle& battle, BattleSide& side, int effect);
void processRedeploy(Battle& battle, BattleSide& side);
void verifyRedeployHQConstructionEnd(Battle& battle, BattleSide& side, const Building& bu);

// Supply buildings are placed by the player.
/// Forgets the buildings that were lost too long ago, and notes this one.
void addBuildingDestroyed(Battle& battle, BattleSide& side, const Building* building);
void activateBoostRedeploySupply(Battle& battle, BattleSide& side, int effect);
void deactivateBoostRedeploySupply(Battle& battle, BattleSide& side);
/// Above 0 when a building of the type is free.
int verifyRedeploySupplyConstruction(const Battle& battle, const BattleSide& side, BuildingType& buType);
/// Books a free building.
void adjustRedeploySupplyConstruction(Battle& battle, BattleSide& side, BuildingType& buType);
/// Tells the view how many are left.
void redeploySupplyCommandAdd(Battle& battle, BattleSide& side);

void activateBoostRedeployAccelerate(Battle& battle, BattleSide& side, int effect);

// What the own side's view shows on the buttons of such boosts.
void redeployBoostAmountAdd(Battle& battle, BattleSide& side, BoostType& type);
void processRedeployBoostAmount(Battle& battle, BattleSide& side);

}  // namespace SideAct
}  // namespace zarn::inline battle
