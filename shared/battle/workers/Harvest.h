#pragma once

// A worker's round: fill its load at a gold mine or tree, carry it to a storage, unload, go back.

namespace zarn::inline battle {

struct Battle;
struct Building;
struct Unit;

namespace UnitAct {

/// Without what a scroll adds.
int FullLoad(const Unit& un, int cargoType);

void peasantStartHarvest(Battle& battle, Unit& un, int cargoType);
void processHarvest(Battle& battle, Unit& un);
/// Its mine or tree has run out.
void thinkPeasantOnHarvestInterrupted(Battle& battle, Unit& un);
/// Sends it to the nearest storage.
void peasantFinishHarvest(Battle& battle, Unit& un);
/// As peasantFinishHarvest, at a player's word, if it carries anything and is not inside.
void OrderReturnOfCargo(Battle& battle, Unit& un);

void peasantStartUnload(Battle& battle, Unit& un);
void processUnload(Battle& battle, Unit& un);
void unloadCargo(Battle& battle, Unit& un, int cargoDiff);
bool canUnloadCargoToBuilding(const Building& bu, int cargoType);
void tryToUnloadCargoBeforeUpgradeOrRepair(Battle& battle, Unit& un, const Building& bu);
/// Sends it back to its harvest.
void peasantFinishUnload(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
