#pragma once

namespace zarn::inline script {
struct GAICommandFlagJump;
}

namespace zarn::inline battle {

enum class OccupationEnum : int;
struct Battle;
struct BattleCell;
struct BattleSide;
struct Flag;
struct Unit;

namespace FlagAct {

Flag& createFlag(Battle& battle, int typeId, int x, int y, int sight, int interval, int gold, int lumber);
OccupationEnum getFlagOccupation(const BattleCell& battleCell);

/// A tick of all flags.
void processFlags(Battle& battle);

// Capture
void processCapture(Battle& battle, Flag& flag);
/// Absent when nobody is there, or when two teams are.
BattleSide* getCapturingSide(Battle& battle, Flag& flag);
int calcCaptureTime(Battle& battle, const BattleSide* side, const Flag& flag);
/// `flagOccupation` has a bit for each occupation that counts.
bool unitCanCaptureFlag(const Battle& battle, const Unit& un, int flagOccupation);
/// Makes the side the flag's owner.
void captureFlag(Battle& battle, Flag& flag, BattleSide& side);

// What a flag gives its owner
void processFlagResources(Battle& battle, Flag& flag);
/// For flags whose amounts are those of a minute.
void processFlagResourcesRefactored(Battle& battle, Flag& flag);
void processFlagIncrementCounter(Battle& battle, Flag& flag);

// Who sees it
void processFlagsVisible(Battle& battle, int fogPos);
/// It is in sight, or the group has a unit where it is captured.
bool isFlagVisible(const Battle& battle, int fogPos, const Flag& flag);
bool IsFlagInSight(const Battle& battle, int fogPos, const Flag& flag);
/// As far as the own group knows: out of sight, it is the last one that was seen. May be null.
BattleSide* KnownOwner(const Battle& battle, const Flag& flag);
/// The group learns whose flag it is.
void ShowOwner(Battle& battle, int fogPos, Flag& flag);

// The script's jumps. Both give the tick of the next one, -1 for none.
int captureFlagJump(const Battle& battle, const BattleSide& side, const GAICommandFlagJump& jump);
int processFlagJump(Battle& battle, const BattleSide& side, const GAICommandFlagJump& jump, int jumpTick);

}  // namespace FlagAct

namespace BattleAct {

/// Moves the bar on which the first two alliances push against each other with their flags.
void flagProgress(Battle& battle);

}  // namespace BattleAct

}  // namespace zarn::inline battle
