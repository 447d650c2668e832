#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Battle;
struct BattleSide;
struct PatrolRoute;
struct Unit;
}  // namespace zarn::inline battle

// What the rules of a battle ask of its mission script. The rest of GAIAct stands in bots/.

namespace zarn::inline script {

struct GAICommandDomination;
struct GAICommandRoute;
struct GAIInfo;
struct GAIInfoBase;

namespace GAIAct {

/// Checks the script against the battle, once before the first tick, and notes where its markups stand.
/// Throws HolmvikGAIException for a script that cannot be played.
void verifyCommands(Battle& battle);

/// The script's share of a tick: the commands that are due and, with `fullProcess`, the bots.
void process(Battle& battle, bool fullProcess);
void processCommands(Battle& battle);

/// Runs all dialogs of the script ahead of their turn.
void rolloutDialogs(Battle& battle);

/// Calls a markup block, which starts in `tickAdd` ticks. Its end returns to where the script stands now.
/// False, with a line in the log and nothing changed, when the block cannot be called.
bool goTo(Battle& battle, int markup, int tickAdd);
void goToDomination(Battle& battle, const GAICommandDomination& command);

// Bot bases

/// A base comes into being when it is first asked for.
GAIInfoBase& getBaseBySide(Battle& battle, GAIInfo& gaiInfo, int sideId, int baseId);
Ref<GAIInfoBase> createBase(int id);

/// Every schedule that is due starts one building or one upgrade.
void processConstructionSchedules(Battle& battle);
/// After the loss of a building: ends the base's schedule if too little of the base is left.
void checkConstructionBreak(Battle& battle, BattleSide& side, int base);
/// Sends the idle units of a base to a cell.
void callToArms(Battle& battle, BattleSide& side, int base, int x, int y);

Ref<PatrolRoute> createPatrolRoute(const GAICommandRoute& route);
void sendFighterToRoute(Battle& battle, Unit& unit, const Ref<PatrolRoute>& route);

}  // namespace GAIAct
}  // namespace zarn::inline script
