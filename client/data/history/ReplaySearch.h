#pragma once
#include <string>

#include "shared/protocol/history/BattleHistory.h"

namespace zarn {

/// What a tester was looking at when a replay began. It outlives the battle, so that the settings come back
/// as they were.
struct PersistentReplaySubReopenData {
    bool NeedReopen = false;
    std::string BattleId;
    Ref<PublicBattleHistory> BattleHistory;
    int BattleSide = 0;  // from 0
    bool IsSpectator = false;
};

/// Outlives a replay, after which the player sees the same battles again.
struct PersistentBattleHistoryModel {
    /// The place of the chosen mode among those that are offered.
    int ModeFilter = 0;
    /// The battle whose replay was watched last, until the list has shown it again.
    Text Watched;
};

}  // namespace zarn
