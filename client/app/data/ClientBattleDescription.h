/*
 * Holds plain data about one battle: its mission, its length and minimap, and the alliances, each
 * with its players and their sides and factions.
 */
#pragma once
#include <vector>

#include "platform/values/Ref.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

// Declared only, so code that looks inside a mission or an account must include its header itself.
struct MissionDescription;
struct PublicAccount;

struct ClientBattlePlayer {
    bool IsUnknownPlayer = false;
    int SideId = 0;
    Ref<PublicAccount> Account;
    FactionEnum SelectedFaction = FactionEnum::NONE;
};

struct ClientBattleAllianceDescription {
    int AllianceId = 0;
    std::vector<ClientBattlePlayer> Players;
};

/// What is told of a battle while it loads.
struct ClientBattleDescription {
    Ref<MissionDescription> Mission;
    std::vector<ClientBattleAllianceDescription> Alliances;
    int Duration = 0;
    int MinimapID = 0;
};

}  // namespace zarn
