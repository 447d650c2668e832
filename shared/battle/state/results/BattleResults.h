#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {
enum class MultiplayerMissionTypeEnum : int;
}

namespace zarn::inline battle {

struct BattleSideStatistics;
struct ExtendedSideStatistics;

ENUM(BattleFinishReason, None, Normal, BattleException, BattleHung, BattleTooLong, BattleNotStarted,
     Surrender, Flee, Cheat, WinButton, Timeout)

/// What the result of every battle has. The simulation fills in what it knows, the server the rest.
struct BaseBattleResult : IObject {
    RECORD_CLASS(BaseBattleResult)
    Text BattleId;
    DateTime DateFinish{};
    int Duration{};  // ticks
    int MissionDescriptionId{};
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    int BattleTypesEnumValue{};
    int CompetitionId{};
    List<Ref<BattleSideStatistics>> SideStatistics;

    /// The line of that player; absent when there is none.
    Ref<BattleSideStatistics> getSideStatisticsByAccountId(int accountId) const;
};

struct ExtendedBattleResult : IObject {
    RECORD_CLASS(ExtendedBattleResult)
    BattleFinishReason Reason{};
    Ref<BaseBattleResult> BaseResult = New<BaseBattleResult>();
    List<Ref<ExtendedSideStatistics>> ExtendedStatistics;

    /// The statistics of that player; absent when there are none.
    Ref<ExtendedSideStatistics> getExtendedStatisticsByAccountId(int accountId) const;
};

/// The result of a battle against bots.
struct PveBattleResult : ExtendedBattleResult {
    RECORD_CLASS(PveBattleResult)
    Array<bool> Aims;              // which were reached
    List<int> PveMissionComplete;  // ids of objectives
    int FoodLost{};
    int BuildingsLost{};
    int Points{};
    int PointsMultiplierPercent{};
};

/// The result of a battle between players, also for one who leaves before its end.
struct PvpBattleResult : ExtendedBattleResult {
    RECORD_CLASS(PvpBattleResult)
    bool Bot{};  // the enemy was one
};

}  // namespace zarn::inline battle
