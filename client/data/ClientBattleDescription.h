#pragma once
#include <vector>

#include "platform/values/Containers.h"
#include "platform/values/Ref.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct BattlePlayerInfo;
struct LobbySlot;
struct MissionDescription;
struct PublicAccount;

/// One that is made without anything is unknown.
struct ClientBattlePlayer {
    static ClientBattlePlayer GetUnknownBattlePlayer() { return {}; }

    bool IsUnknownPlayer = true;
    int SideId = 0;
    Ref<PublicAccount> Account = nullptr;
    FactionEnum SelectedFaction = FactionEnum::NONE;
};

struct ClientBattleAllianceDescription {
    int AllianceId = 0;
    std::vector<ClientBattlePlayer> Players;
};

/// What the loading screen shows of a battle.
struct ClientBattleDescription {
    static constexpr int NO_MINIMAP = -1;

    Ref<MissionDescription> Mission;
    std::vector<ClientBattleAllianceDescription> Alliances;
    int Duration = 0;
    int MinimapID = 0;
};

/// Alliances and players keep the order in which they first appear.
namespace ClientBattleDescriptionFactory {

using Alliances = std::vector<ClientBattleAllianceDescription>;

inline ClientBattleDescription CreateClientBattleDescription(Ref<MissionDescription> missionDescription,
                                                             Alliances allianceDescriptions, int minimapID,
                                                             int duration) {
    return {std::move(missionDescription), std::move(allianceDescriptions), duration, minimapID};
}

/// Throws HVKeyNotFoundException for a player whose account is missing.
Alliances GetAlliancesInfo(const List<Ref<LobbySlot>>& lobbySlots,
                           const Map<int, Ref<PublicAccount>>& cachedAccounts);
Alliances GetAlliancesInfo(const List<Ref<BattlePlayerInfo>>& battlePlayersInfo);

/// Puts our own player and his alliance first; logs where there is none.
void SetPlayerAccountOnFirstPlace(Alliances& alliances);

}  // namespace ClientBattleDescriptionFactory
}  // namespace zarn
