#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/data/ClientBattleDescription.h"
#include "platform/values/Enum.h"
#include "platform/values/Ref.h"
#include "platform/values/Text.h"

// What a scene hands to the next on the way into a battle.

namespace zarn {
class LoadingWindowProgressCalculator;
struct BattleMissionDescription;
struct HostAddress;
struct PublicBattleCard;
}  // namespace zarn

namespace zarn::inline battle {
struct Battle;
struct BattleReplay;
enum class DifficultyBattleEnum : int;
}  // namespace zarn::inline battle

namespace zarn::view {

/// What the client needs to join a battle on a battle server.
struct GoToBattleInfo {
    bool IsBattlePvpTraining = false;
    Text BattleId;
    Ref<zarn::HostAddress> HostAddress;
    Ref<BattleMissionDescription> Description;
    /// None until the battle server has named the players.
    std::optional<std::vector<ClientBattleAllianceDescription>> AllianceDescriptions;
    Text PlayerSessionId;
    bool IsLogoutToLogonScene = false;   // the battle leads to the logon, not to the main scene
    bool IsBypassingMainServer = false;  // such a battle is not stored for resumption
    int MinimapID = 0;

    void SetAlliances(std::vector<ClientBattleAllianceDescription> alliances) {
        AllianceDescriptions = std::move(alliances);
    }
};

struct GoToReplayInfo {
    Ref<PublicBattleCard> BattleCard;
    std::vector<std::uint8_t> ReplayBuffer;  // the whole file
    int SendRequestTime = 0;                 // in milli ticks
    std::map<int, Ref<PublicAccount>> AccountsFromBattleCard;
    int SideId = -1;  // from whose view it is shown
};

/// Bound into the container of the battle-loading scene. It has one of the two infos.
struct ToBattleData {
    Ref<zarn::Battle> Battle;  // absent when it comes from the battle server
    std::optional<view::GoToBattleInfo> GoToBattleInfo;
    std::optional<view::GoToReplayInfo> GoToReplayInfo;
    /// Of the loading window that is shown, for the next one.
    std::shared_ptr<LoadingWindowProgressCalculator> Progress = {};
};

ENUM(InitializationBattleType, Pve, Pvp, Replay)

/// How the battle gets to the tick at which the player takes over: it begins (Regular), is loaded at that
/// tick (PvPSnapshot), or is played up to it from its start (PvERewind).
ENUM(ResumptionBattleType, Regular, PvPSnapshot, PvPNotStarted, PvENotStarted, PvERewind)

/// What the simulation starts from.
struct InitializationBattleInfo {
    Ref<zarn::Battle> Battle;
    int SideId = 0;
    bool IsHalfControlled = false;  // the client executes the player's commands without asking the server
    int ReproductionLastTick = 0;   // of a replay
    int RequestId = 0;              // the last one that the side has used in a replay
    /// 0 for a fresh start. While a mission is played up to it, the server can still raise it.
    std::atomic<int> ResumptionTick = 0;
    view::ResumptionBattleType ResumptionBattleType{};

    std::string ToString() const;

    /// These throw ArgumentOutOfRangeException for a negative tick, and the first one for a replay.
    struct Factory {
        using Made = std::shared_ptr<InitializationBattleInfo>;
        using Tick = std::optional<int>;

        static Made CreateForBattle(Ref<zarn::Battle> battle, InitializationBattleType battleType, int sideId,
                                    Tick resumptionTick);
        static Made CreateForPve(Ref<zarn::Battle> battle, int sideId, Tick resumptionTick = {});
        static Made CreateForPvp(Ref<zarn::Battle> battle, int sideId, Tick resumptionTick = {});
        static Made CreateForReplay(const BattleReplay& replay, Ref<zarn::Battle> battle, int sideId,
                                    int lastRequestId);
        static Made CreateForMapEditorOrBattleScene(Ref<zarn::Battle> battle, int sideId);
    };
};

struct InitializationBattleMapInfo {
    std::string MapTemplateFilename, MinimapTextureFilename;
    int MapRotation = 0;  // in degrees, from 0 to 359
    DifficultyBattleEnum Difficulty{};
    int League = 0;
    int LumberAmount = 0;
    std::string WalkableMapFilename, GaiFilename;  // empty where the battle brings its own

    struct Factory {
        static InitializationBattleMapInfo CreateEmpty() { return {}; }
        static InitializationBattleMapInfo CreateForMission(const MissionDescription& mission);
        /// Of the map that the configuration names.
        static InitializationBattleMapInfo CreateBattleMapInfoForBattleScene();
    };
};

}  // namespace zarn::view
