#pragma once

// Gold mines and trees, and how a side's workers are spread over them.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct Dynamic;
struct GoldMine;
struct GoldMineSaturation;
struct PeasantInfo;
struct Unit;

namespace BuildingAct {

/// Cells around a headquarters in which it looks for its mine.
inline constexpr int MINE_SATURATION_RADIUS = 15;

/// It has run out. A mine stays on the map.
void removeTreeOrGoldMine(Battle& battle, Dynamic& dyn);
void tryCleanCrossPassOnTreeErase(Battle& battle, int x, int y);

/// Ticks for one way.
int calcGoldMineWalkDistance(const Battle& battle, int hqX, int hqY, int hqW, int hqH, const GoldMine& mine,
                             int speed);
/// How many workers keep a mine busy; `load` and `unload` are ticks.
int calcGoldMineSaturationOptimal(const Battle& battle, int walkDistance, int load, int unload);
int calcGoldMineSaturationOptimal(const Battle& battle, int hqX, int hqY, int hqW, int hqH,
                                  const GoldMine& mine, int speed, int load, int unload);
/// As calcGoldMineSaturationOptimal, for a headquarters that the own side might place there; 0 without a
/// mine.
int calcGoldMineSaturationOptimalClient(Battle& battle, int hqX, int hqY);
/// The side's record of the object, if that is a mine and has one.
GoldMineSaturation* FindSaturation(const BattleSide& side, Dynamic* mine);
/// How many work in each mine of the own side, for a view that has not followed the battle.
void ShowSaturations(Battle& battle);
/// Gives the headquarters its nearest mine, unless a closer one has it.
void createGoldMineSaturation(Battle& battle, Building& hq);
/// For a mine without a headquarters.
void createGoldMineSaturation(Battle& battle, Unit& un, GoldMine& mine);

}  // namespace BuildingAct

namespace UnitAct {

void addPeasantToSaturation(Battle& battle, BattleSide& side, Unit& un, GoldMine& mine);
void tryRemovePeasantFromSaturation(Battle& battle, BattleSide& side, Unit& un, PeasantInfo& peasant);
GoldMine* findClosestMine(Battle& battle, const Unit& un);
/// Where an idle worker goes: past a nearer mine that has all the workers it needs. None when all near ones
/// have.
GoldMine* FindMineLackingWorkers(const Battle& battle, const Unit& un);

void updatePeasantTree(Unit& un, Dynamic& tree);
void removePeasantTree(Unit& un);
/// A worker that cannot reach its tree takes one beside it.
void peasantTryChoppingCloseTree(Battle& battle, Unit& un);

}  // namespace UnitAct
}  // namespace zarn::inline battle
