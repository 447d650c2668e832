#pragma once
#include "platform/values/Ref.h"

// Checking, paying and counting a scroll. Points are logic units. Each check passes for a scroll whose first
// act is not the one that it guards.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Scroll;
struct ScrollType;
struct ScrollsHistory;

namespace UseScrollSystem {
/// All of the below, for a player. Gives one of AICommErrorCodes.
int process(Battle& battle, BattleSide& side, int scrollId, int x, int y, int objId);
}  // namespace UseScrollSystem

namespace SideAct {

/// False where an enemy's mana tower protects the point.
bool verifyScrollCoord(Battle& battle, const BattleSide& side, const ScrollType& scrollType, int x, int y,
                       int objId);
bool validateBuildingLockdown(const Battle& battle, const BattleSide& side, const ScrollType& scrollType,
                              int objId);
/// These two give `objId`, or -1.
int validateMirrorImage(const Battle& battle, const BattleSide& side, const ScrollType& scrollType,
                        int objId);
int validateHeroResurrectTick(const Battle& battle, const BattleSide& side, const ScrollType& scrollType,
                              int objId);
bool validateLumberHarvest(Battle& battle, const ScrollType& scrollType, int x, int y);

/// Takes one off the stack. Free ones count for no statistics.
void spendScroll(Battle& battle, BattleSide& side, Scroll& scroll, bool free);
void metaQuestScrollInc(Battle& battle, BattleSide& side, const ScrollType& scrollType);
/// Casts it, takes its mana if the side has that much, and starts the cooldown.
void performScroll(Battle& battle, BattleSide& side, ScrollType& scrollType, int x, int y, int objId);
Ref<ScrollsHistory> createScrollsHistory(Battle& battle, BattleSide& side, const ScrollType& scrollType);

}  // namespace SideAct
}  // namespace zarn::inline battle
