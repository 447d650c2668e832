#pragma once
#include <vector>

#include "client/battle/logic/ClientBattleContext.h"

namespace zarn::inline battle {
struct BattleAlliance;
struct BattleSide;
}  // namespace zarn::inline battle

namespace zarn::view {

/// Also in a battle that has not begun, and also the spectator's. Null when there is none.
BattleSide* FindSide(const Battle& battle, int sideId);
/// Throws then.
BattleSide& GetSideById(const Battle& battle, int sideId);
/// That of the first person; of the first side where only bots play.
int GetPlayerSideId(const Array<Ref<BattleAlliance>>& alliances);
/// Among the players of the context's description; -1 when there is none.
int FindSideIdByAccountId(int accountId);
/// Empty when the description names nobody for that side.
std::string PlayerNameOf(int sideId);
/// Whether the description is of a battle in which two or three players fight side by side.
bool IsTeamBattle();

/// Of all sides by alliance, and then of the spectator if that is the own side. Throws for a side that the
/// script does not know.
std::vector<BattleSideFacts> SideFactsOf(const Battle& battle);

}  // namespace zarn::view
