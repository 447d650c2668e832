#pragma once

namespace zarn::inline battle {

enum class AliveEnum : int;
enum class BattleFinishReason : int;
enum class PlayerTypeEnum : int;
struct AIComm;
struct Battle;
struct BattleAlliance;
struct BattleSide;
struct Loss;

// Who wins, and how a battle ends. An alliance goes by its place in Battle::Alliances; where none can be
// named the answer is WIN_ALLIANCE_UNKNOWN or WIN_ALLIANCE_CANCEL.

namespace BattleAct {

/// Why the conditions are checked, which says how soon a decided battle ends.
enum AfterSurrender { AFTER_SURRENDER_FALSE, AFTER_SURRENDER_TRUE, AFTER_SURRENDER_CRC_CHEAT };

// The decision
void checkWinConditions(Battle& battle, AfterSurrender afterSurrender);
void checkLossCondition(Battle& battle, BattleAlliance& al, const Loss& l);
/// The winner by its quests, or else as the last one alive.
int checkWinAlliance(Battle& battle);
/// The only alliance with living sides, among those that are at least as human as `typeMax`.
int checkAliveAlliance(const Battle& battle, PlayerTypeEnum typeMax);
bool isAllianceAlive(const BattleAlliance& alliance);
/// Whether one of the sides that count for it still plays.
bool StillPlays(const BattleAlliance& alliance);
/// An army that is out gets neither points nor troops.
bool MayEarn(const Battle& battle, const BattleSide& side);
/// An alliance that has reached its objectives takes the victory from `al`.
int updateWinAllianceByWinCondition(Battle& battle, int al);
/// All others lose.
void setAllianceAliveWin(Battle& battle, BattleAlliance* alliance);
void SetAllianceLost(BattleAlliance& alliance);
BattleAlliance* getWinAlliance(const Battle& battle);
/// The only alliance with a player in it, if there is just one.
BattleAlliance* getAliveAllianceForWinButton(const Battle& battle);

// Giving up
/// `alive` is SURRENDER, FLEE or CHEAT.
void setSideSurrender(Battle& battle, BattleSide& side, AliveEnum alive, AfterSurrender afterSurrender);
void setSideCheat(Battle& battle, BattleSide& side, AfterSurrender afterSurrender);
void setCommandCheat(Battle& battle, const AIComm& comm);
bool lastSideSurrenders(const BattleAlliance& al, const BattleSide& side);
BattleAlliance* getBotAllianceForWinAfterSurrender(const Battle& battle);
/// From the warning of a slow surrender to its end.
int getSlowSurrenderMinutes(const Battle& battle);
/// Once that warning was given, shows the battle as finished and says so.
bool aiCommWinPVPActions(Battle& battle);
void aiCommSpectatorSurrender(Battle& battle, int spectatorAccountId);

// The end. By time it comes in ActivityAct::calcBattleActivity, after what each alliance has done.
/// Counts down to the end of a decided battle, or to the leaving of the sides that have lost.
void processWinTick(Battle& battle);
/// Ends a battle between players at once.
void processWinActions(Battle& battle);
void processSlowSurrenderWinActions(Battle& battle);
/// Fills in the result and shows it.
void battleSets(Battle& battle);
void cancelBattle(Battle& battle, BattleFinishReason reason);
/// A side leaves a battle that goes on; a player gets a result of their own.
void LeaveBattle(Battle& battle, BattleSide& side);
/// The side takes the last place, unless it has one, and is shown its result. Happens once.
void ShowLoss(Battle& battle, BattleSide& side);
void dropSideToLastPosition(const Battle& battle, BattleSide& side);

}  // namespace BattleAct

}  // namespace zarn::inline battle
