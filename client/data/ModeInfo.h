/*
 * Pairs a mission type with a player configuration as a value that can be ordered and used as a
 * hash key.
 */
#pragma once
#include <functional>

#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// A game mode, such as two against two players.
struct ModeInfo {
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum MissionPlayersConfig{};

    friend auto operator<=>(const ModeInfo&, const ModeInfo&) = default;
    int GetHashCode() const {
        // The factor keeps hashes apart while configurations stay within 0 to 7: type 2 with
        // configuration 3 gives 19.
        return static_cast<int>(MissionPlayersConfig) + static_cast<int>(MultiplayerMissionType) * 8;
    }
};

}  // namespace zarn

template <>
struct std::hash<zarn::ModeInfo> {
    std::size_t operator()(const zarn::ModeInfo& mode) const { return mode.GetHashCode(); }
};
