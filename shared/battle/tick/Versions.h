#pragma once
#include "shared/battle/tick/Battle.h"
#include "shared/wire/types/Features.h"

// What changed from one version of the rules to the next. A battle is played by the rules of its own version,
// also when it is resumed or replayed, so both answers to each question stay in use.

namespace zarn::inline battle::Versions {

// The tick, sides and goals

/// A corner between cells is as open as the most open of them; before, one closed cell closed it.
inline bool groundOpensCorners(const Battle& battle) { return battle.Version >= 131; }
inline bool threeClosedCellsCloseCorner(const Battle& battle) { return battle.Version >= 147; }
inline bool cornersOnMapEdgeAreClosed(const Battle& battle) { return battle.Version >= 162; }
inline bool statesShareMinimumDistance(int version) { return version >= 143; }
/// A state with a least distance is marked by a value below 0; before, it held the largest of its weapons.
inline bool minimumDistanceIsMarked(int version) { return version >= 145; }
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

inline bool flagsAreKnownUnderFog(const Battle& battle) { return battle.Version >= 131; }
inline bool rushBasesAreInLogicUnits(const Battle& battle) { return battle.Version >= 134; }
inline bool anyWeaponAimsAtPoints(const Battle& battle) { return battle.Version >= 136; }
inline bool unitsFightRatherThanRetreat(const Battle& battle) { return battle.Version >= 136; }
inline bool roundOpenersDarkenAgain(const Battle& battle) { return battle.Version >= 137; }
inline bool patrolInterruptsChopping(const Battle& battle) { return battle.Version >= 139; }
inline bool hiddenWorkersCanBePursued(const Battle& battle) { return battle.Version >= 140; }
inline bool exitsAvoidClosedAreas(const Battle& battle) { return battle.Version >= 143; }
inline bool retreatIgnoresTooNearEnemies(const Battle& battle) { return battle.Version >= 143; }
inline bool stopDropsPreferredTarget(const Battle& battle) { return battle.Version >= 143; }
inline bool workerPathIsCheckedBeforeItIsTaken(const Battle& battle) { return battle.Version >= 144; }
inline bool routesAreMeasuredFromExactPosition(const Battle& battle) { return battle.Version >= 145; }
inline bool workersDoNotStopOnReservedPlaces(const Battle& battle) { return battle.Version >= 147; }
inline bool drillsAndRidersPursueInAnyState(const Battle& battle) { return battle.Version >= 147; }
inline bool newOrderShakesOffEscorts(const Battle& battle) { return battle.Version >= 147; }
inline bool emptyPathReplacesOldOneAsNear(const Battle& battle) { return battle.Version >= 148; }
inline bool helicoptersEnterAirByKind(const Battle& battle) { return battle.Version >= 151; }
inline bool buildingCutsPathsOfSkirts(const Battle& battle) { return battle.Version >= 152; }
inline bool resourcesAreKnownUnderFog(const Battle& battle) { return battle.Version >= 152; }
inline bool chasersKeepMoving(const Battle& battle) { return battle.Version >= 152; }
inline bool reaperRunsWhileItHasTheTask(const Battle& battle) { return battle.Version >= 153; }
inline bool targetsAcrossShoresAreTested(const Battle& battle) { return battle.Version >= 154; }
inline bool pathSearchKnowsOffsets(const Battle& battle) { return battle.Version >= 155; }
inline bool helicoptersAreKnownByKind(const Battle& battle) { return battle.Version >= 158; }
inline bool crosscellSearchReachesMapEdge(const Battle& battle) { return battle.Version >= 159; }
inline bool escortsDefendTheirDestination(const Battle& battle) { return battle.Version >= 159; }
inline bool defaultRallyRowIsTheBuildings(const Battle& battle) { return battle.Version >= 160; }
inline bool workersLeaveIntoClosedAreas(const Battle& battle) { return battle.Version >= 160; }
inline bool workersKnowUnexploredCells(const Battle& battle) { return battle.Version >= 160; }
inline bool approachingTargetsAreAwaited(const Battle& battle) { return battle.Version >= 160; }
inline bool workersSkipCornerCells(const Battle& battle) { return battle.Version >= 161; }
inline bool cellSearchReachesMapEdge(const Battle& battle) { return battle.Version >= 162; }
inline bool skirtsMayCoverBuildings(int version) { return version >= 162; }
inline bool stepIsTakenOnlyWhileFarFromGoal(const Battle& battle) { return battle.Version >= 162; }
inline bool blockedPatrolMovesOn(const Battle& battle) { return battle.Version >= 164; }
inline bool moveInterruptsChopping(const Battle& battle) { return battle.Version >= 165; }
inline bool busyWorkersPlanAtOnce(const Battle& battle) { return battle.Version >= 166; }

// Units and combat
inline bool lumberIsCutFromAfar(const Battle& battle) { return battle.Version >= 131; }
inline bool fightingWorkersKeepWatch(const Battle& battle) { return battle.Version >= 132; }
inline bool endingAurasAreReplaced(const Battle& battle) { return battle.Version >= 133; }
inline bool paralyzedUnitsCountAsStanding(const Battle& battle) { return battle.Version >= 133; }
inline bool onlyWaitingWorkersKeepWatch(const Battle& battle) { return battle.Version >= 134; }
inline bool triggeredPassiveSkipsTargetChecks(const Battle& battle) { return battle.Version >= 136; }
inline bool someAttackClosestOnly(const Battle& battle) { return battle.Version >= 136; }
inline bool aurasOfTheGroundReachShips(const Battle& battle) { return battle.Version >= 136; }
inline bool aurasKnowAliveAndUndead(const Battle& battle) { return battle.Version >= 136; }
inline bool workersFinishFightFirst(const Battle& battle) { return battle.Version >= 140; }
inline bool minRangeIsSquared(const Battle& battle) { return battle.Version >= 140; }
inline bool harshStoppersShootOwnTarget(const Battle& battle) { return battle.Version >= 140; }
inline bool tooCloseTargetsCanBeReplaced(const Battle& battle) { return battle.Version >= 140; }
inline bool lifeBonusIsKeptApart(const Battle& battle) { return battle.Version >= 140; }
inline bool dyingSleepersCallFriends(const Battle& battle) { return battle.Version >= 141; }
inline bool preferredTargetHasOwnMinRange(const Battle& battle) { return battle.Version >= 142; }
inline bool reaperFiresThroughoutSweep(const Battle& battle) { return battle.Version >= 142; }
inline bool retreatingUnitsHoldFire(const Battle& battle) { return battle.Version >= 143; }
inline bool stunsHaveTypes(const Battle& battle) { return battle.Version >= 144; }
inline bool unclaimedCorpsesAreTargets(const Battle& battle) { return battle.Version >= 144; }
inline bool drillsPatrolUnderground(const Battle& battle) { return battle.Version >= 144; }
inline bool drillsSurfaceAroundBuildings(const Battle& battle) { return battle.Version >= 144; }
inline bool brakingKeepsPath(const Battle& battle) { return battle.Version >= 145; }
inline bool patrolsDoNotRunAway(const Battle& battle) { return battle.Version >= 145; }
inline bool reaperSkipsDeadUnits(const Battle& battle) { return battle.Version >= 146; }
inline bool followersLookAhead(const Battle& battle) { return battle.Version >= 147; }
inline bool lifeBonusEndsRepair(const Battle& battle) { return battle.Version >= 147; }
inline bool suicidersSplitUp(const Battle& battle) { return battle.Version >= 147; }
inline bool drillsJudgeBySurfaceSight(const Battle& battle) { return battle.Version >= 147; }
inline bool suicidersSplitWhenComparing(const Battle& battle) { return battle.Version >= 149; }
inline bool aurasKnowAliveAndUndeadOnGround(const Battle& battle) { return battle.Version >= 149; }
inline bool abilitiesAreSpentWithShot(const Battle& battle) { return battle.Version >= 151; }
inline bool stunsBreakAbilities(const Battle& battle) { return battle.Version >= 151; }
inline bool dyingWorkersReleaseAircraft(const Battle& battle) { return battle.Version >= 151; }
inline bool rootedUnitsStopThinking(const Battle& battle) { return battle.Version >= 152; }
inline bool deadAttackersAreIgnored(const Battle& battle) { return battle.Version >= 154; }
inline bool searchKeepsToAttackRange(const Battle& battle) { return battle.Version >= 154; }
inline bool reaperWaitsForPassive(const Battle& battle) { return battle.Version >= 156; }
inline bool snipersWatchHeading(const Battle& battle) { return battle.Version >= 158; }
inline bool emptyTargetsHaveIds(const Battle& battle) { return battle.Version >= 159; }
inline bool sweepLeavesMainWeaponAlone(const Battle& battle) { return battle.Version >= 159; }
inline bool abilityEndsBeforeLastTick(const Battle& battle) { return battle.Version >= 159; }
inline bool suicidersBurstAtPoint(const Battle& battle) { return battle.Version >= 159; }
inline bool cancelledStepDropsPath(const Battle& battle) { return battle.Version >= 160; }
inline bool workersInsideAreNotPreferred(const Battle& battle) { return battle.Version >= 160; }
inline bool alchemistAuraStartsWithShot(const Battle& battle) { return battle.Version >= 160; }
inline bool coptersCrashFromDamageOverTime(const Battle& battle) { return battle.Version >= 161; }
inline bool distanceTestUsesStepOrient(const Battle& battle) { return battle.Version >= 162; }
inline bool lyingSnipersDropPath(const Battle& battle) { return battle.Version >= 162; }
inline bool deadBombardiersTriggerNothing(const Battle& battle) { return battle.Version >= 162; }
inline bool walkersDoNotAim(const Battle& battle) { return battle.Version >= 164; }
inline bool abilityCannotBeOrderedTwice(const Battle& battle) { return battle.Version >= 164; }
inline bool auraStunsLastOneTickMore(const Battle& battle) { return battle.Version >= 165; }
inline bool begunAbilityHoldsTask(const Battle& battle) { return battle.Version >= 166; }
/// A hero's active ability is told by its State, not by its cooldown.
inline bool abilitiesHaveStates(const Battle& battle) {
    return battle.Version >= 157 &&
           battle.EnabledFeatures.Contains(BattleLogicFeature::ACTIVE_ABILITY_STATE_REFACTOR);
}

// Buildings, workers, powers and the arena

inline bool minesPreferWorkersWithHq(const Battle& battle) { return battle.Version >= 133; }
inline bool countersSeeUpgradesAndScrolls(const Battle& battle) { return battle.Version >= 138; }
inline bool siteSearchAvoidsPlans(const Battle& battle) { return battle.Version >= 139; }
/// A headquarters may not stand right beside a gold mine.
inline bool hqKeepsOffGoldMines(const Battle& battle) { return battle.Version >= 146; }
/// Only a worker whose work is worth less replaces one that is called away.
inline bool builderReplacedByLesserWork(const Battle& battle) { return battle.Version >= 146; }
inline bool towersLookPastFireflies(const Battle& battle) { return battle.Version >= 146; }
inline bool aircraftLandForRepair(const Battle& battle) {
    return battle.Version >= 147 &&
           battle.EnabledFeatures.Contains(BattleLogicFeature::AIRCRAFT_LANDS_FOR_REPAIR);
}
/// The check of that distance can be left out.
inline bool hqDistanceIsOptional(const Battle& battle) { return battle.Version >= 148; }
inline bool heroesBuyAnySlot(const Battle& battle) { return battle.Version >= 149; }
/// The second generation of the tree search.
inline bool treesFoundAroundObjects(const Battle& battle) { return battle.Version >= 151; }
inline bool repairersFaceTheirWork(const Battle& battle) { return battle.Version >= 151; }
/// A worker that is told to bring its lumber home does not finish its cut.
inline bool returnOrderCutsChopping(const Battle& battle) { return battle.Version >= 151; }
/// A request for repair stays on until it is cancelled.
inline bool repairStaysOn(const Battle& battle) { return battle.Version >= 153; }
/// Also workers under a player's order are called to build, and those with less cargo first.
inline bool busyWorkersCalledToBuild(const Battle& battle) { return battle.Version >= 153; }
/// A tap sends a worker to a building only to take up a paused upgrade.
inline bool buildersSentByTap(const Battle& battle) {
    return battle.Version >= 154 && battle.EnabledFeatures.Contains(BattleLogicFeature::BUILDER_BY_TAP);
}
inline bool buildersUnloadFirst(const Battle& battle) { return battle.Version >= 154; }
inline bool rallyPointForgetsHarvest(const Battle& battle) { return battle.Version >= 157; }
inline bool buildersReturnToHold(const Battle& battle) { return battle.Version >= 157; }
/// Distances count from the object itself, and no tree is too far from its storage.
inline bool treeSearchMeasuresFromObject(const Battle& battle) { return battle.Version >= 157; }
inline bool treeChosenAnewAfterUnload(const Battle& battle) { return battle.Version >= 158; }
inline bool workersKeepTheirPatrol(const Battle& battle) { return battle.Version >= 159; }
inline bool undeadLeaveAltarLikeBarracks(const Battle& battle) { return battle.Version >= 160; }
/// Any free corner will do, the nearest to the worker first, and it returns to the trees by its storages.
inline bool treeSearchMindsWorker(const Battle& battle) { return battle.Version >= 161; }
inline bool workersChopFromCells(const Battle& battle) {
    return battle.Version >= 161 &&
           battle.EnabledFeatures.Contains(BattleLogicFeature::LUMBER_HARVEST_FROM_CELLS);
}
/// Builders are sought in widening rings, and none on patrol.
inline bool buildersSoughtInRings(const Battle& battle) { return battle.Version >= 163; }
/// A lost building lets its called workers go, and a repairer does not stand in its own way.
inline bool workersLeaveBuildingsCleanly(const Battle& battle) { return battle.Version >= 163; }
inline bool treeSearchSkipsFarHq(const Battle& battle) { return battle.Version >= 163; }
inline bool returnOrderCutsChoppingFirst(const Battle& battle) { return battle.Version >= 165; }
/// The third generation of the tree search.
inline bool workersRememberTheirWood(const Battle& battle) {
    return battle.Version >= 165 &&
           battle.EnabledFeatures.Contains(BattleLogicFeature::LUMBER_HARVEST_REFACTOR_2);
}
/// Workers cut near a rally point even when no tree lies on the way to it.
inline bool rallyPointMarksWood(const Battle& battle) {
    return battle.Version >= 166 &&
           battle.EnabledFeatures.Contains(BattleLogicFeature::LUMBER_HARVEST_REFACTOR_2);
}
inline bool treeOrderLeavesGoldMine(const Battle& battle) { return battle.Version >= 167; }

// Mission scripts

/// A building of the script moves to the nearest free place.
inline bool scriptSeeksRoomForBuildings(const Battle& battle) { return battle.Version >= 137; }
/// The check of a script leaves out the commands that are for other factions.
inline bool scriptCheckSkipsOtherFactions(const Battle& battle) { return battle.Version >= 138; }
/// Before, every barracks of the base trained the whole order.
inline bool botsSpreadOrdersOverBarracks(const Battle& battle) { return battle.Version >= 138; }
/// Before, their buildings began without a worker.
inline bool botsLayBuildingPlans(const Battle& battle) { return battle.Version >= 138; }
/// A building is known by the cell where the script wanted it, not by the one where it stands.
inline bool scriptFindsMovedBuildings(const Battle& battle) { return battle.Version >= 138; }
inline bool scriptRotatesUnits(const Battle& battle) { return battle.Version >= 141; }
inline bool scriptPicksBuildingsByLevel(const Battle& battle) { return battle.Version >= 143; }
inline bool scriptScrollsHaveConditions(const Battle& battle) { return battle.Version >= 143; }
inline bool passedBuildingsAreSeenAtOnce(const Battle& battle) { return battle.Version >= 150; }
inline bool scriptOverlooksRuins(const Battle& battle) { return battle.Version >= 154; }
inline bool troopsAttackAsPlayersDo(const Battle& battle) { return battle.Version >= 158; }
inline bool suicidersExplodeWhenScriptKills(const Battle& battle) { return battle.Version >= 159; }
inline bool coptersCrashWhenScriptKills(const Battle& battle) { return battle.Version >= 161; }

}  // namespace zarn::inline battle::Versions
