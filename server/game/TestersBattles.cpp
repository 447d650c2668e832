#include "server/game/TestersBattles.h"

#include "server/battle/BattleServer.h"
#include "server/game/GameServer.h"
#include "server/game/Ladder.h"
#include "server/game/Profile.h"
#include "server/game/Residents.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {
namespace {

/// The player comes first. Nobody else does in a mission for one.
std::vector<Entrant> EntrantsOf(Player& player, const MissionDescription& mission, FactionEnum faction) {
    GameServer& server = player.Server;
    const Account& account = server.Accounts.Get(player.AccountId);
    std::vector<Entrant> entrants{{.Account = PublicAccountOf(server, player.AccountId),
                                   .Faction = faction,
                                   .Loadout = LoadoutOf(account)}};
    int others = -1;
    for (int digits = static_cast<int>(mission.PlayersConfig); digits > 0; digits /= 10)
        others += digits % 10;
    if (mission.MissionType != MissionTypeEnum::MULTI_PLAYER) return entrants;
    for (const int resident : ResidentsByRating(server, faction, StandingOf(account, faction).Rating)) {
        if (others-- <= 0) break;
        entrants.push_back({.Account = PublicAccountOf(server, resident),
                            .Loadout = LoadoutOf(server.Accounts.Get(resident)),
                            .IsBot = true});
    }
    return entrants;
}

void Begin(Player& player, const Ref<MissionDescription>& mission, FactionEnum faction, bool isTraining) {
    BattleServer& battles = player.Server.Battles();
    const HostedBattle& battle = battles.Host(mission, EntrantsOf(player, *mission, faction), isTraining);
    if (mission->MissionType == MissionTypeEnum::MULTI_PLAYER)
        player.Send(New<MatchingFinishedNotification>(player.Server.Calendar.Now()));
    player.Send(battles.CallTo(battle, player.AccountId));
    player.IsInMainScene = false;
}

}  // namespace

bool CanBePlayedWith(const Content& rules, const MissionDescription& mission, const Text& script) {
    return std::ranges::any_of(rules.All<MissionDescription>(), [&](const Ref<MissionDescription>& other) {
        const bool hasPlaces = mission.MissionType != MissionTypeEnum::MULTI_PLAYER ||
                               other->PlayersConfig == mission.PlayersConfig;
        return other->Gai == script && other->Map == mission.Map && hasPlaces;
    });
}

Ref<MissionDescription> WithScript(const Ref<MissionDescription>& mission, const Text& script) {
    if (script.IsEmpty()) return mission;
    const auto changed = New<MissionDescription>(*mission);
    changed->Gai = script;
    return changed;
}

bool BeginForTester(Player& player, const Ref<MissionDescription>& mission, FactionEnum faction,
                    const Text& script) {
    if (!player.Server.HasTesters || !mission ||
        (!script.IsEmpty() && !CanBePlayedWith(player.Server.Rules, *mission, script)))
        return false;
    // A battle is no part of a step.
    player.Server.Afterwards([self = player.shared_from_this(), played = WithScript(mission, script), faction,
                              isTraining = !script.IsEmpty()] { Begin(*self, played, faction, isTraining); });
    return true;
}

}  // namespace zarn::server
