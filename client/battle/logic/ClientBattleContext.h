#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "client/battle/entry/handover/BattleHandOver.h"
#include "core/logging/HVException.h"
#include "platform/reactive/Event.h"
#include "platform/scene/Live.h"
#include "platform/values/Containers.h"
#include "shared/wire/frames/NetworkAddress.h"

namespace zarn {
enum class CommonFeature : int;
class Container;
class LoadingWindowProgressCalculator;
class ResourcesLoader;
class SceneObjectPoolController;
struct ServerInfo;
}  // namespace zarn

namespace zarn::inline battle {
struct BuffType;
}

namespace zarn::ecs {
class IBattleProcessor;
}

namespace zarn::net {
class Network;
}

namespace zarn::view {

class BattleScreen;
class BattleTemplateLoaderContext;
class BattleViews;
class ClientBattleAICommandContext;
class ClientBattleLogicCommandContext;
class ClientBattleNetworkConnector;
class LogicExecutor;
class LogicManager;
class PerformanceProfiler;

ENUM(BattleStartMode, Undefined, PvP, ServerPvE, WithoutServerPvE, Replay, MapEditor)
ENUM(BattleState, None, WaitRun, Run, Finish, Stop)
ENUM(ClientBattlePlayersType, PvE, PvP)

HV_EXCEPTION(BattleStarterException, HVException, "Holmvik.Zarn.Scenes.Battle.BattleStarterException");

/// What does not change of a side while the battle runs.
struct BattleSideFacts {
    int Id = -1;
    int AllianceId = 0;
    FactionEnum Faction{};
    int SideIndex = 0;            // its place among the sides of the script
    int SideIndexByFraction = 0;  // among the light ones, or among the others
    int Color = 0;                // that the script wants for it; 0 for any
    bool IsPlayer = false;
};

/// In milli ticks.
struct ClientBattleStatistics {
    std::int64_t TimeInitiationBattle = 0, TimeStartBattleInitialize = 0;
};

/// What the scenes, the views and the logic thread share of the battle that is loaded or played. What only
/// the views know of it is theirs: see BattleViews.
///
/// It belongs to the main thread. The logic thread uses the atomic members, and reads those that stay as they
/// are while it runs. In that time Battle is its alone.
class ClientBattleContext {
 public:
    // A battle begins with one of these. All but the last clear what there was.
    static void InitializePvP(ClientBattleDescription description, Container& container,
                              bool isBypassingMainServer, bool isBattlePvpTraining, int minimapID);
    static void InitializeWithoutServerPvE(ClientBattleDescription description, Container& container,
                                           bool isFirstMission, bool isLogoutToLogonScene);
    static void InitializeReplay(ClientBattleDescription description, Container& container,
                                 std::vector<std::uint8_t> replayBuffer);
    static void InitializeReplay(std::vector<std::uint8_t> replayBuffer);
    static void InitializeMapEditor();
    static void SetHalfcontrolledStartMode() { StartMode = BattleStartMode::ServerPvE; }

    /// The battle is there and has its own side: makes the hand-overs, the sides and the views.
    static void BattleInitialize(const view::InitializationBattleInfo& battleInfo);
    /// Back to before BattleInitialize.
    static void ReplayRestart();
    /// Ends the logic thread, the connection and the battle.
    static void Clear();

    // Which battle it is
    static inline BattleStartMode StartMode{};
    static inline std::optional<ClientBattleDescription> Description;
    static inline int MissionID = -1;
    static inline Text BattleId;
    static inline bool IsFirstMission = false, IsBypassingMainServer = false, IsBattlePvpTraining = false;
    static inline bool IsLogoutToLogonScene = false;
    static inline int AttemptsCount = 0;
    static inline std::shared_ptr<view::InitializationBattleInfo> InitializationBattleInfo;
    static inline std::optional<InitializationBattleMapInfo> BattleMapInfo;
    static inline ClientBattleStatistics Statistics;
    static ClientBattlePlayersType PlayersType();
    static bool IsPvE() { return PlayersType() == ClientBattlePlayersType::PvE; }

    // These stay until the next battle that needs them sets them.
    static inline int MinimapID = 0, AnnouncerTypeId = -1;
    static inline int ReplayTargetSideId = -1;  // negative: the player's own
    static inline bool IsBattleReproduction = false;
    static inline Set<CommonFeature> AvailableFeatures;
    static inline std::map<int, Text> UnitModels;  // by the id of the unit's type

    // The battle server
    static inline std::shared_ptr<net::Network> Network;
    static inline std::optional<net::NetworkAddress> ServerAddress;
    static inline Ref<zarn::ServerInfo> ServerInfo;
    static inline Text SessionId, PlayerSessionId;
    static inline std::int64_t ResumptionStartTime = 0;  // in the server's time; 0 when unknown
    /// The server has begun the battle: to leave now is to leave a battle.
    static inline bool IsPassedPointOfNoReturn = false;
    static void PassPointOfNoReturn() { IsPassedPointOfNoReturn = true; }

    // A replay
    static inline std::vector<std::uint8_t> ReplayBuffer;
    static inline int ReplayIndex = 0;  // how often it was rewound

    // The battle scene. Each of these enters itself, and leaves when it ends.
    static inline BattleScreen* Screen = nullptr;
    static inline view::LogicManager* LogicManager = nullptr;
    static inline view::LogicExecutor* LogicExecutor = nullptr;
    static inline ClientBattleNetworkConnector* NetworkConnector = nullptr;
    static inline view::PerformanceProfiler* PerformanceProfiler = nullptr;
    static inline Live<SceneObjectPoolController> PoolController;
    static inline std::shared_ptr<LoadingWindowProgressCalculator> ProgressCalculator;
    static inline std::shared_ptr<BattleTemplateLoaderContext> TemplateLoaderContext;
    /// What it loads is held until the context is cleared.
    static ResourcesLoader& BattleResourcesLoader();
    /// Without any that were set, those that show nothing.
    static BattleViews& Views();
    static void SetViews(std::shared_ptr<BattleViews> views);

    // What BattleInitialize makes
    static inline bool IsInitialized = false;
    static inline Ref<zarn::Battle> Battle;
    static inline std::shared_ptr<ecs::IBattleProcessor> BattleProcessor;
    static inline std::shared_ptr<ClientBattleLogicCommandContext> LogicCommandContext;
    static inline std::shared_ptr<ClientBattleAICommandContext> AICommandContext;
    static inline std::vector<BattleSideFacts> Sides;  // by alliance; a spectator comes last
    static inline BattleSideFacts OwnSide;
    static inline bool IsSpectator = false;
    static inline std::map<int, Ref<BuffType>> BuffTypes;
    /// Of the bullets that were in the air when the battle was loaded; they have no views.
    static inline std::set<int> IgnoreEntityIds;

    /// The tick that the views show; -1 before the first.
    static int CurrentTick();
    /// The client is still playing the ticks that it has missed.
    static bool IsResumptionInProgress() { return CurrentTick() < InitializationBattleInfo->ResumptionTick; }

    /// For an order to build. Each side has a million of its own.
    static int GenNextRequestId() { return s_nextRequestId++; }
    /// The last one that was used before this start.
    static inline int ReproductionRequestId = 0;

    /// Whatever changes takes a new stamp, so that its readers see the change by comparing.
    static int NextVersion();
    static inline int Version = 0;

    // How it goes
    static view::BattleState BattleState() { return s_battleState; }
    static void SetBattleState(view::BattleState state);
    /// Also when the state is set to what it was.
    static inline Event<view::BattleState> OnBattleStateChanged;

    // Pauses
    static inline bool IsLogicPausedForGraphic = false;  // a dialog or the script holds the battle
    static inline bool IsNeedSendBattleResume =
        false;                                     // that is over: the logic goes on when the tick is shown
    static inline bool IsNeedResumeLogic = false;  // it is shown
    static inline bool IsGraphicPaused = false;    // bullets and animations stand still
    static inline std::int64_t LastActivityTime = 0;  // when such a pause ended, in milli ticks
    static inline bool IsFlashFastDestroy = false;    // effects vanish without fading

    // The end
    /// The simulation has ended, or the own side is out. The views may not be there yet.
    static inline std::atomic<bool> IsBattleFinished = false;
    /// The player has given up, or the end is being played out.
    static inline std::atomic<bool> IsBattleForciblyFinished = false;
    static void ForciblyFinishBattle();
    static inline Event<> OnBattleForciblyFinished;
    // -1 until they are known.
    static inline std::atomic<int> BattleFinishTick = -1, BattleSideFinishTick = -1;
    static inline std::atomic<int> ActualBattleFinishTick = -1;  // up to which the logic runs on
    static inline bool IsBattleWon = false;

 private:
    static void Begin(BattleStartMode mode, std::optional<ClientBattleDescription> description,
                      Container* container);
    static void ClearBattle(bool isReplayRestart);
    static void ClearSession();
    static void InitializeRequestIds(const view::InitializationBattleInfo& battleInfo);

    static inline view::BattleState s_battleState{};
    static inline int s_nextRequestId = 0;
    static inline std::shared_ptr<BattleViews> s_views;
    static inline std::shared_ptr<ResourcesLoader> s_battleResourcesLoader;
};

/// For those who get their services from the container: the context has only static members.
using ClientBattleContextService = ClientBattleContext;

}  // namespace zarn::view
