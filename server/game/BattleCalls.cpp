#include "server/game/BattleCalls.h"

#include "core/tasks/SafeInvoke.h"
#include "server/game/GameServer.h"
#include "server/game/Ladder.h"
#include "server/game/Residents.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::server {

Entrant EntrantOf(GameServer& server, int accountId, FactionEnum faction, int sideId) {
    return {.Account = PublicAccountOf(server, accountId),
            .Faction = faction,
            .SideId = sideId,
            .Loadout = LoadoutOf(server.Accounts.Get(accountId)),
            .IsBot = server.Accounts.IsResident(accountId)};
}

/// The digits of a configuration are the sizes of its alliances.
std::size_t PlacesIn(const MissionDescription& mission) {
    if (mission.MissionType != MissionTypeEnum::MULTI_PLAYER) return 1;
    std::size_t places = 0;
    for (int digits = static_cast<int>(mission.PlayersConfig); digits > 0; digits /= 10)
        places += digits % 10;
    return places;
}

void AddResidents(GameServer& server, const MissionDescription& mission, std::vector<Entrant>& entrants) {
    if (entrants.size() >= PlacesIn(mission)) return;
    const Entrant first = entrants.front();
    const int rating = StandingOf(server.Accounts.Get(first.Account->Id), first.Faction).Rating;
    for (const int resident : ResidentsByRating(server, first.Faction, rating)) {
        if (entrants.size() >= PlacesIn(mission)) return;
        const auto isIt = [=](const Entrant& entrant) { return entrant.Account->Id == resident; };
        if (std::ranges::none_of(entrants, isIt))
            entrants.push_back(EntrantOf(server, resident, FactionEnum::NONE));
    }
}

const HostedBattle* BeginBattle(GameServer& server, const Ref<MissionDescription>& mission,
                                const std::vector<Entrant>& entrants, BattleTraits traits) {
    const HostedBattle* const battle =
        HVSafeInvoke([&] { return &server.Battles().Host(mission, entrants, traits.IsTraining); }, nullptr,
                     "A battle cannot begin");
    for (const Entrant& entrant : entrants) {
        Player* const player = entrant.IsBot ? nullptr : server.PlayerOf(entrant.Account->Id);
        if (!player) continue;
        if (!battle) {
            using Cancellation = MatchingCancellationNotification;
            if (traits.IsFromQueue) player->Tell(New<Cancellation>(Cancellation::CANCEL_PVP_EXCEPTION));
            continue;
        }
        if (traits.IsFromQueue && mission->MissionType == MissionTypeEnum::MULTI_PLAYER)
            player->Send(New<MatchingFinishedNotification>(server.Calendar.Now()));
        player->Send(server.Battles().CallTo(*battle, player->AccountId));
        player->IsInMainScene = false;
    }
    return battle;
}

}  // namespace zarn::server
