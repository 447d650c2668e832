#include "server/game/TestersBattles.h"

#include "server/game/BattleCalls.h"
#include "server/game/GameServer.h"

namespace zarn::server {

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
    player.Server.Afterwards([&server = player.Server, id = player.AccountId,
                              played = WithScript(mission, script), faction, isTraining = !script.IsEmpty()] {
        std::vector<Entrant> entrants{EntrantOf(server, id, faction, played->MultiplayerMissionType)};
        AddResidents(server, *played, entrants);
        BeginBattle(server, played, entrants, {.IsTraining = isTraining});
    });
    return true;
}

}  // namespace zarn::server
