#pragma once
#include "shared/battle/tick/Battle.h"

// What changed from one version of the rules to the next. A battle is played by the rules of its own version,
// also when it is resumed or replayed, so both answers to each question stay in use.

namespace zarn::inline battle::Versions {

// The tick, sides and goals

/// A corner between cells is as open as the most open of them; before, one closed cell closed it.
inline bool groundOpensCorners(const Battle& battle) { return battle.Version >= 131; }
inline bool threeClosedCellsCloseCorner(const Battle& battle) { return battle.Version >= 147; }
inline bool cornersOnMapEdgeAreClosed(const Battle& battle) { return battle.Version >= 162; }
inline bool statesShareMinimumDistance(int version) { return version >= 143; }
/// The least distance of a state says whether its weapons agree on one; before, it was the largest of them.
inline bool minimumDistanceCanBeMixed(int version) { return version >= 145; }
inline bool fastResponseKnowsCorners(const Battle& battle) { return battle.Version >= 162; }
inline bool grantsCanTakeAway(const Battle& battle) { return battle.Version >= 162; }
inline bool premiumQuestsNeedPremium(const Battle& battle) { return battle.Version >= 135; }
/// A hero may take a slot below its tier.
inline bool heroesTakeAnySlot(const Battle& battle) { return battle.Version >= 149; }
/// The level of the barracks limits the number of heroes; before, it limited their slots.
inline bool barracksLimitHeroCount(const Battle& battle) { return battle.Version >= 150; }
inline bool botsCanIgnoreFlags(const Battle& battle) { return battle.Version >= 143; }
inline bool richFlagsPayByTheMinute(const Battle& battle) { return battle.Version >= 166; }
inline bool chestsAvoidBuildingPlans(const Battle& battle) { return battle.Version >= 139; }
inline bool helicoptersMayFindChests(const Battle& battle) { return battle.Version >= 152; }
/// Of a side's own version. Such a side also checks its commands, and the server decides what a difference
/// means.
inline bool serverJudgesChecksums(int sideVersion) { return sideVersion >= 38; }

// Map, paths and orders

// Units and combat

// Buildings, workers, powers and the arena

// Mission scripts

}  // namespace zarn::inline battle::Versions
