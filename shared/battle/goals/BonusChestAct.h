#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct BonusChest;
struct Coordinate;
struct Unit;

namespace BonusChestAct {

// Making chests. `type` is a BonusChestTypeEnum, `occupation` an OccupationEnum; `jumps` may be absent.
BonusChest& createBonusChest(Battle& battle, int x, int y, int type, int model, int occupation, int gold,
                             int lumber, int mana, int food, const Array<int>& jumps, bool inPreviewState,
                             int previewUntilTick);
/// It is placed as soon as there is room, unless its preview has ended by then.
BonusChest& queueChestForCreation(Battle& battle, int x, int y, int type, int model, int occupation, int gold,
                                  int lumber, int mana, int food, const Array<int>& jumps,
                                  int previewUntilTick);
void processQueuedChests(Battle& battle);
void processPreviewChests(Battle& battle);

// Finding a place. `pass` is the kind of cell that is wanted; the result is absent when there is none.
Ref<Coordinate> findSuitablePlaceForChest(Battle& battle, int x, int y, int pass, int radius,
                                          bool anotherChestPreventsPlacement);
bool hasChestInArea(Battle& battle, int x, int y);
/// The first cell of a spiral that has `freeRadius` free cells on all sides.
Ref<Coordinate> snailCellForChest(Battle& battle, int x, int y, int freeRadius, int pass);
bool isChestFreeCell(const Battle& battle, int x, int y, int pass);

// Seeing and reaching them
void processChestsVisible(Battle& battle);
/// For whoever looks at the battle with the eyes of another side than before.
void ForgetSight(Battle& battle);
void searchChests(Battle& battle);
/// `chestOccupation` has a bit for each occupation that counts.
bool unitCanCaptureChests(const Battle& battle, const Unit& unit, int chestOccupation);
void foundChest(Battle& battle, BonusChest& chest, const Unit& un);

// Taking them
void captureChests(Battle& battle);
/// The side takes the chest; it and the players allied with it get what is inside.
void activateChestForAlliance(Battle& battle, BonusChest& chest, BattleSide& side, bool isAuto);
/// Only takes it off the map.
void takeChest(Battle& battle, BonusChest& chest, const BattleSide* side, bool isAuto);
/// Takes the chests off the cells on which something is built.
void clearChestsArea(Battle& battle, int x, int y, int w, int h);
void doChestJumpsAndCounters(Battle& battle, const BonusChest& chest, BattleSide& side);
void doChestMetaQuestsAndAchievements(Battle& battle, BattleSide& side, int gold, int lumber);

}  // namespace BonusChestAct

}  // namespace zarn::inline battle
