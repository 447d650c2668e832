#pragma once
#include "client/battle/logic/ClientBattleContext.h"

namespace zarn::view {

/// The questions that are asked about the way a battle was started. Both threads may ask.
struct BattleStartModeHelper {
    static bool IsUndefined() { return Is(BattleStartMode::Undefined); }
    static bool IsPvP() { return Is(BattleStartMode::PvP); }
    static bool IsServerPvE() { return Is(BattleStartMode::ServerPvE); }
    static bool IsWithoutServerPvE() { return Is(BattleStartMode::WithoutServerPvE); }
    static bool IsReplay() { return Is(BattleStartMode::Replay); }
    static bool IsMapEditor() { return Is(BattleStartMode::MapEditor); }

    static bool IsPvE() { return IsServerPvE() || IsWithoutServerPvE(); }
    static bool IsReplayOrMapEditor() { return IsReplay() || IsMapEditor(); }
    static bool IsWithServer() { return IsPvP() || IsServerPvE(); }
    /// The player only watches, and gives no orders.
    static bool IsWatched() { return IsReplay() || ClientBattleContext::Session.IsSpectator; }

    // These two do not look at the mode.
    static bool IsSpectatorReplay() { return ClientBattleContext::Session.IsSpectator; }
    static bool IsReplayWithoutCard() { return !ClientBattleContext::Session.Description; }

 private:
    static bool Is(BattleStartMode mode) { return ClientBattleContext::Session.StartMode == mode; }
};

using BattleStartModeHelpService = BattleStartModeHelper;

}  // namespace zarn::view
