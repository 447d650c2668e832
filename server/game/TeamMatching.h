#pragma once
#include "platform/values/DateTime.h"
#include "platform/values/Ref.h"

namespace zarn {
struct BattleType;
struct GroupMatchingConfiguration;
struct Lobby;
}  // namespace zarn

namespace zarn::server {

class GameServer;

/// Whether teams of friends fight in that mode.
bool IsTeamMode(const BattleType& type);

/// Teams of all modes meet at the same moments.
DateTime NextMatching(const GameServer& server);
/// These moments, as clients know them.
Ref<GroupMatchingConfiguration> MatchingTimes(GameServer& server);

/// Sends all teams into battle that have waited for this moment.
void MatchTeams(GameServer& server);

/// Whether one who has a seat would let all others wait in the battle.
bool IsAnybodyAway(GameServer& server, const Lobby& room);

}  // namespace zarn::server
