#pragma once
#include <array>

#include "client/battle/logic/BattleViews.h"

namespace zarn::view {

/// The player's groups of units at one moment, kept so that a resumed battle has them again.
struct BattleGroupsInfo {
    BattleGroupsInfo() = default;
    /// What cannot be read is logged, and gives empty groups.
    explicit BattleGroupsInfo(std::string_view stored);

    void InitializeFromBattle();
    /// Base64 of, all big-endian: for each group a count (2 bytes) and the ids (4); the battle's id in UTF-16
    /// behind its length (4); the tick (4).
    std::string SerializeToString() const;
    bool IsEmpty() const;

    std::array<std::vector<int>, BattleViews::kGroupCount> Groups;
    Text BattleId;
    int Tick = 0;
};

namespace BattleGroupsInfoSerializer {

/// Stores the groups whenever they change.
Subscription Subscribe();
BattleGroupsInfo GetGroupsInfo();

}  // namespace BattleGroupsInfoSerializer

}  // namespace zarn::view
