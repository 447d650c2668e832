#pragma once
#include <string>

#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// The names of game modes in the player's language. A value without one throws KeyNotFoundException.
class ModeNameConstructor {
 public:
    /// Both names, on one line or on two.
    static std::string GetModeNameFull(MultiplayerMissionTypeEnum missionType,
                                       MissionPlayersConfigEnum playersConfig, bool isWrapped);
    static std::string GetMissionTypeName(MultiplayerMissionTypeEnum missionType);
    static std::string GetPlayersConfigName(MissionPlayersConfigEnum playersConfig);
    static std::string GetModeConfig(MissionPlayersConfigEnum playersConfig) {
        return GetPlayersConfigName(playersConfig);
    }
};

}  // namespace zarn
