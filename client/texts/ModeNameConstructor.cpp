/*
 * Builds the name of a game mode from two localized parts, the mission type and the sizes of its
 * sides.
 */
#include "client/texts/ModeNameConstructor.h"

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn {

using Ids = LocalizationStringIds;

std::string ModeNameConstructor::GetModeNameFull(MultiplayerMissionTypeEnum missionType,
                                                 MissionPlayersConfigEnum playersConfig, bool isWrapped) {
    // With PVP, C2x2 and isWrapped, the result is the PVP text, a line break and the 2x2 text;
    // without isWrapped a space joins them.
    return GetMissionTypeName(missionType) + (isWrapped ? "\n" : " ") + GetPlayersConfigName(playersConfig);
}

std::string ModeNameConstructor::GetMissionTypeName(MultiplayerMissionTypeEnum missionType) {
    using enum MultiplayerMissionTypeEnum;
    // Built on the first call and kept. It holds ids instead of texts, so a change of language
    // shows in the next name.
    static const Map<MultiplayerMissionTypeEnum, Ids> kNames{{NONE, Ids::MISSION_TYPE_ALL},
                                                             {PVP, Ids::MISSION_TYPE_PVP},
                                                             {ADVENTURE, Ids::ARENA},
                                                             {COOP, Ids::MISSION_TYPE_COOP},
                                                             {FFA, Ids::MISSION_TYPE_FFA}};
    return Localized(kNames[missionType]);
}

std::string ModeNameConstructor::GetPlayersConfigName(MissionPlayersConfigEnum playersConfig) {
    using enum MissionPlayersConfigEnum;
    // Some configurations share a text: C1x0 reads the same as C1x1, and both C1x0x0 and C1x1x0
    // the same as C1x1x1.
    static const Map<MissionPlayersConfigEnum, Ids> kNames{
        {None, Ids::MISSION_PLAYERS_ALL},         {C1x0, Ids::MISSION_PLAYERS_1x1},
        {C1x1, Ids::MISSION_PLAYERS_1x1},         {C1x0x0, Ids::MISSION_PLAYERS_1x1x1},
        {C1x1x0, Ids::MISSION_PLAYERS_1x1x1},     {C1x1x1, Ids::MISSION_PLAYERS_1x1x1},
        {C1x1x1x1, Ids::MISSION_PLAYERS_1x1x1x1}, {C1x1x1x1x1x1, Ids::MISSION_PLAYERS_1x1x1x1x1x1},
        {C2x1, Ids::MISSION_PLAYERS_2x1},         {C2x2, Ids::MISSION_PLAYERS_2x2},
        {C2x2x2, Ids::MISSION_PLAYERS_2x2x2},     {C3x3, Ids::MISSION_PLAYERS_3x3}};
    return Localized(kNames[playersConfig]);
}

}  // namespace zarn
