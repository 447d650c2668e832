#pragma once
#include "shared/protocol/missions/BattleType.h"
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct Goal;
struct MapDescription;
struct Products;
struct ProxyEntity;
enum class ProductItemTypeEnum : int;

/// Something to be played: a map with its script, goals and kind of battle.
struct MissionDescription : Entity {
    RECORD_CLASS(MissionDescription)
    int Name{};  // of the localized text, like Desc
    int Desc{};
    Text Icon;
    zarn::FactionEnum FactionEnum{};  // whose campaign it belongs to

    // The battle
    Ref<zarn::BattleType> BattleType;
    Ref<MapDescription> Map;
    int MapRotation{};  // in degrees
    Text Gai;           // the name of the script
    List<Ref<zarn::Goal>> Goal;
    int PointsParamsId{};
    int ResourceSetId{};
    int LumberAmount{};

    // Who can play it
    int FeatureToggle{};  // the common feature that must be on
    List<Ref<MissionDescription>> ReqMission;
    int LeagueId{};
    int Order{};
    int UnlockAll{};
    Array<int> MissionProbability;

    // The battle type tells these for certain
    MissionTypeEnum MissionType{};
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};
    bool PveSatellite{};

    // For the server
    Array<ProductItemTypeEnum> RewardType;
    Array<int> RewardTypeId;
    Array<int> RewardAmount;
    Array<int> BattlePass;
    Array<int> VisualRating;
    Array<Text> Aims;
};

ENUM(GoalTypeEnum, NONE = -1, MAIN = 0, ADDITIONAL = 1)

struct Goal : Entity {
    RECORD_CLASS(Goal)
    Text Desc;
    GoalTypeEnum GoalType = GoalTypeEnum::NONE;
    int ObjectiveId{};

    // What it brings
    Ref<zarn::Products> Products;
    int PointsAmount{};
    int StarAmount{};
    int VisualRating{};
};

/// How points turn into stars. They are multiplied by how little was lost and how fast the player was.
struct PointsParams : Entity {
    RECORD_CLASS(PointsParams)
    int Star1RequiredPoints{};
    int Star2RequiredPoints{};
    int Star3RequiredPoints{};

    int BldLostMultiplierStart{};
    int BldLostMultiplierMin{};
    int FoodLostMultiplierStart{};
    int FoodLostMultiplierMin{};
    int TimeSpentMultiplierStart{};  // in seconds
    int TimeSpentMultiplierMin{};
};

/// Who sees a chapter: TESTER with the feature CHEATS only.
ENUM(ChapterAvailability, TESTER = 1, NORMAL = 2)

/// A chapter of a faction's campaign.
struct Chapter : Entity {
    RECORD_CLASS(Chapter)
    int Name{};  // of the localized text
    Text TemplateName;
    zarn::FactionEnum FactionEnum{};
    int Order{};
    List<Ref<MissionDescription>> Missions;
    ChapterAvailability Availability{};
    Ref<ProxyEntity> DivisionProxy;  // the division from which on it is open
};

ENUM(MissionTriggerEnum, OPEN_ENTITY = 1, OPEN_LEAGUE = 2, OPEN_PVE_MISSION = 3)

/// What a won mission opens.
struct MissionTriggerType : Entity {
    RECORD_CLASS(MissionTriggerType)
    int MissionId{};
    MissionTriggerEnum Trigger{};
    int TriggeredEntityType{};
    int TriggeredEntityId{};
};

ENUM(TriggerTypeEnum, NONE = 0, AVAILABLE_HERO_ENERGY = 1, INIT_BATTLE_PASS_AND_QUESTS_AND_OFFERS = 2)

struct TriggerType : Entity {
    RECORD_CLASS(TriggerType)
    zarn::TriggerTypeEnum TriggerTypeEnum{};
    int EntityTypeId{};
    int EntityId{};
};

}  // namespace zarn
