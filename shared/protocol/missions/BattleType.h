#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

ENUM(MissionTypeEnum, NONE = 0, SINGLE_PLAYER = 1, MULTI_PLAYER = 2, TEST_FPS = 3)
ENUM(SinglePlayerMissionTypeEnum, NONE = 0, REGULAR = 1, TEST_FPS = 2, SURVIVAL = 3, TUTORIAL = 4,
     TEST_BATTLE_LOGIC_CRC = 5, ACADEMY = 6)
ENUM(VisualRatingTypeEnum, PVP = 1, ARENA = 2)

/// What kind of battle a mission is, and for how many players.
struct BattleType : Entity {
    RECORD_CLASS(BattleType)
    /// Ids of some.
    CONSTANTS(PVP_1x1 = 2, PVP_2x2 = 3, PVP_3x3 = 4, PVP_WITH_BOT = 9, PVP_1x1x1 = 15, ARENA_TUTORIAL = 18,
              ADAPTIVE_TUTORIAL = 19)

    MissionTypeEnum MissionType{};
    SinglePlayerMissionTypeEnum SinglePlayerMissionType{};
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};

    int MatchingRatingSensitivityCoeff{};
    int MatchingRatingBonusCoeff{};
    VisualRatingTypeEnum VisualRatingType = VisualRatingTypeEnum::PVP;
};

/// By how much the rating that players see can change in a battle.
struct VisualRatingType : Entity {
    RECORD_CLASS(VisualRatingType)
    VisualRatingTypeEnum Type{};
    int LeagueNumber{};
    int LossMin{};
    int LossMax{};
    int WinMin{};
    int WinMax{};
};

}  // namespace zarn
