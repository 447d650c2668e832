#pragma once
#include "server/battle/BattleServer.h"

// How players come from the main server into a battle.

namespace zarn::server {

class GameServer;

/// A player with all that he takes along into a battle of that mode. For a resident a bot plays.
Entrant EntrantOf(GameServer& server, int accountId, FactionEnum faction, MultiplayerMissionTypeEnum mode,
                  int sideId = 0);

/// One who only watches it.
Entrant WatcherOf(GameServer& server, int accountId);

/// How many players each alliance has: 2 and 2 for C2x2.
std::vector<int> SizesOfAlliances(MissionPlayersConfigEnum players);
/// The missions of a battle mode.
std::vector<Ref<MissionDescription>> MissionsOf(const Content& rules, MultiplayerMissionTypeEnum mode,
                                                MissionPlayersConfigEnum players);
/// Chance takes one of them, but where it can none that somebody has played last.
Ref<MissionDescription> DrawMission(GameServer& server, const std::vector<Ref<MissionDescription>>& missions,
                                    const std::vector<Entrant>& players);
/// How many players the mission has places for.
std::size_t PlacesIn(const MissionDescription& mission);

/// Residents take the places that are left, each with either army: the one who is about as good with it as
/// the best of the people is with his own.
void AddResidents(GameServer& server, const MissionDescription& mission, std::vector<Entrant>& entrants);

struct BattleTraits {
    bool IsTraining = false;
    /// The clients wait in a queue, and are told first that it has ended.
    bool IsFromQueue = true;
};

/// Begins a battle. To be done after the step, as a battle is no part of one. Null where it cannot begin.
const HostedBattle* HostBattle(GameServer& server, const Ref<MissionDescription>& mission,
                               const std::vector<Entrant>& entrants, BattleTraits traits);
/// Calls all its players who are there.
void CallToBattle(GameServer& server, const HostedBattle& battle, const std::vector<Entrant>& entrants,
                  BattleTraits traits);
/// Both. Where it cannot begin, nobody waits for it any more.
const HostedBattle* BeginBattle(GameServer& server, const Ref<MissionDescription>& mission,
                                const std::vector<Entrant>& entrants, BattleTraits traits = {});

}  // namespace zarn::server
