#include "client/battle/logic/ClientBattleContext.h"

#include "client/app/analytics/TutorialMissionsAnalyticsUtils.h"
#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/utils/MissionUtils.h"
#include "client/battle/entry/handover/BattleLoadingStatus.h"
#include "client/battle/entry/scene/BattleTemplateLoader.h"
#include "client/battle/logic/AICommandContext.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/BattleSides.h"
#include "client/battle/logic/BattleViews.h"
#include "client/battle/logic/LogicCommandContext.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/connector/services/NetworkInstaller.h"
#include "client/gui/windows/LoadingWindowProgressCalculator.h"
#include "core/pools/SceneObjectPoolController.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/sides/BattleAlliance.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/world/MainModule.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;

// Of silence, in milliseconds. In a mission the server needs no news to go on.
constexpr int kHeartbeatTimeoutPvE = 15'000, kHeartbeatTimeoutPvP = 1000;
constexpr int kRequestIdsOfSide = 1'000'000;

void CheckMapRotation() {
    int& rotation = Context::BattleMapInfo.value().MapRotation;
    if (rotation % 90 == 0) return;
    HVLogger::ErrorFmt("MapRotation is not a multiple 90 degrees (missionDescription.Id={}, mapRotation={})",
                       Context::Description ? std::to_string(Context::MissionID) : "null", rotation);
    rotation = 0;
}

void CopyRuleTables(const Battle& battle) {
    Context::UnitModels.clear();
    for (const Ref<BattleAlliance>& alliance : battle.Alliances) {
        for (const Ref<BattleSide>& side : alliance->Sides) {
            for (const auto& [id, type] : side->UnTypes) Context::UnitModels[id] = type->ModelName;
        }
    }
    Context::BuffTypes = {battle.BuffTypes.begin(), battle.BuffTypes.end()};
}

void InitializeSides(const Battle& battle) {
    Context::Sides = SideFactsOf(battle);
    const auto own =
        std::ranges::find(Context::Sides, battle.OwnSide ? battle.OwnSide->Id : -1, &BattleSideFacts::Id);
    if (own == Context::Sides.end()) throw BattleStarterException("Own side is not initiated");
    Context::OwnSide = *own;
    Context::IsSpectator = battle.OwnSide == battle.SideSpectator;
}

void ClearCourse() {
    Context::IsLogicPausedForGraphic = Context::IsNeedSendBattleResume = Context::IsNeedResumeLogic = false;
    Context::IsGraphicPaused = Context::IsFlashFastDestroy = false;
    Context::LastActivityTime = 0;
    Context::IsBattleFinished = Context::IsBattleForciblyFinished = Context::IsBattleWon = false;
    Context::BattleFinishTick = Context::BattleSideFinishTick = Context::ActualBattleFinishTick = -1;
    Context::OnBattleForciblyFinished.Clear();
    AICommandHelper::Dispose();
}

}  // namespace

void Context::InitializePvP(ClientBattleDescription description, Container& container,
                            bool isBypassingMainServer, bool isBattlePvpTraining, int minimapID) {
    Clear();
    IsBypassingMainServer = isBypassingMainServer;
    IsBattlePvpTraining = isBattlePvpTraining;
    MinimapID = minimapID;
    Begin(BattleStartMode::PvP, std::move(description), &container);
    Network = net::NetworkInstaller::UseNetworking(container, "Battle",
                                                   IsPvE() ? kHeartbeatTimeoutPvE : kHeartbeatTimeoutPvP);
}

void Context::InitializeWithoutServerPvE(ClientBattleDescription description, Container& container,
                                         bool isFirstMission, bool isLogoutToLogonScene) {
    Clear();
    IsFirstMission = isFirstMission;
    IsLogoutToLogonScene = isLogoutToLogonScene;
    Begin(BattleStartMode::WithoutServerPvE, std::move(description), &container);
}

void Context::InitializeReplay(ClientBattleDescription description, Container& container,
                               std::vector<std::uint8_t> replayBuffer) {
    Clear();
    ReplayBuffer = std::move(replayBuffer);
    Begin(BattleStartMode::Replay, std::move(description), &container);
}

void Context::InitializeReplay(std::vector<std::uint8_t> replayBuffer) {
    Clear();
    ReplayBuffer = std::move(replayBuffer);
    Begin(BattleStartMode::Replay, {}, nullptr);
}

void Context::InitializeMapEditor() {
    IsBypassingMainServer = false;
    Begin(BattleStartMode::MapEditor, Description, nullptr);
}

void Context::Begin(BattleStartMode mode, std::optional<ClientBattleDescription> description,
                    Container* container) {
    StartMode = mode;
    Description = std::move(description);
    if (Description) MissionID = Description->Mission->Id;
    s_battleState = BattleState::None;
    Statistics = {};
    ProgressCalculator = std::make_shared<LoadingWindowProgressCalculator>();
    TutorialMissionsAnalyticsUtils::ResetTutorialSteps();
    ClientContext::LoadingStatus().Start(mode == BattleStartMode::MapEditor
                                             ? ClientBattleLoadingStatus::BattleSceneAwake
                                             : ClientBattleLoadingStatus::ReadyGoToBattle);
    if (container) AvailableFeatures = container->Resolve<FeatureToggleDataSource>()->CommonFeatures();
}

void Context::BattleInitialize(const view::InitializationBattleInfo& battleInfo) {
    Battle = battleInfo.Battle;
    BattleProcessor = ecs::MainModule::create(*Battle);
    LogicCommandContext = std::make_shared<ClientBattleLogicCommandContext>(Battle->GlobalTick);
    AICommandContext = std::make_shared<ClientBattleAICommandContext>(Battle->GlobalTick);
    IsInitialized = true;
    CheckMapRotation();
    CopyRuleTables(*Battle);
    InitializeSides(*Battle);
    InitializeRequestIds(battleInfo);
    IsFlashFastDestroy = false;
    Views().BattleInitialize();
    Battle->CommandAdd = &Views().Sink();
}

void Context::InitializeRequestIds(const view::InitializationBattleInfo& battleInfo) {
    s_nextRequestId = (OwnSide.SideIndex + 1) * kRequestIdsOfSide + Battle->GlobalTick + 1;
    if (battleInfo.ResumptionBattleType == ResumptionBattleType::PvPSnapshot) {
        ReproductionRequestId = s_nextRequestId;
        return;
    }
    ReproductionRequestId = battleInfo.RequestId;
    if (ReproductionRequestId == 0) return;
    if (ReproductionRequestId / kRequestIdsOfSide == s_nextRequestId / kRequestIdsOfSide) {
        s_nextRequestId = ReproductionRequestId + 1;
    } else {
        HVLogger::Error("Invalid m_reproductionRequestId",
                        {{CEParamNameI::ReproductionRequestId, ReproductionRequestId},
                         {CEParamNameI::NextRequestId, s_nextRequestId}});
    }
}

void Context::ReplayRestart() {
    IsFlashFastDestroy = true;
    Views().ResetEntities();
    ClearBattle(true);
    ++Version;
    ++ReplayIndex;
}

void Context::Clear() {
    ClearBattle(false);
    ClearSession();
}

void Context::ClearBattle(bool isReplayRestart) {
    HVLogger::Info("ClientBattleContext.Clear");
    if (LogicExecutor) LogicExecutor->Abort();
    if (Network) std::exchange(Network, nullptr)->Dispose();
    ServerAddress.reset();
    IsInitialized = IsBattlePvpTraining = false;
    s_battleState = BattleState::None;

    HVSafeInvoke([=] { Views().Clear(isReplayRestart); });
    LogicCommandContext = nullptr;
    AICommandContext = nullptr;
    BattleProcessor = nullptr;
    Sides.clear();
    OwnSide = {};
    BuffTypes.clear();
    IgnoreEntityIds.clear();
    s_nextRequestId = ReproductionRequestId = 0;
    ClearCourse();

    Battle = nullptr;
    if (InitializationBattleInfo && InitializationBattleInfo->Battle)
        TakeApart(std::exchange(InitializationBattleInfo->Battle, nullptr));
}

void Context::ClearSession() {
    StartMode = BattleStartMode::Undefined;
    Description.reset();
    MissionID = -1;
    BattleId = SessionId = PlayerSessionId = {};
    IsFirstMission = IsBypassingMainServer = IsLogoutToLogonScene = IsSpectator = IsPassedPointOfNoReturn =
        false;
    Version = AttemptsCount = ReplayIndex = 0;
    ResumptionStartTime = 0;
    InitializationBattleInfo = nullptr;
    BattleMapInfo.reset();
    Statistics = {};
    ServerInfo = nullptr;
    ReplayBuffer = {};
    ProgressCalculator = nullptr;
    if (PoolController) PoolController->Dispose();
    PoolController.Reset();
    s_views = nullptr;
    TemplateLoaderContext = nullptr;
    s_battleResourcesLoader = nullptr;
}

ClientBattlePlayersType Context::PlayersType() {
    const bool isAmongPlayers = Description && !MissionUtils::IsMissionPvE(*Description->Mission);
    return isAmongPlayers ? ClientBattlePlayersType::PvP : ClientBattlePlayersType::PvE;
}

BattleViews& Context::Views() {
    if (!s_views) s_views = std::make_shared<BattleViews>();
    return *s_views;
}

ResourcesLoader& Context::BattleResourcesLoader() {
    if (!s_battleResourcesLoader) s_battleResourcesLoader = std::make_shared<ResourcesLoader>();
    return *s_battleResourcesLoader;
}

void Context::SetViews(std::shared_ptr<BattleViews> views) { s_views = std::move(views); }

int Context::CurrentTick() { return LogicCommandContext ? LogicCommandContext->Graphics().Tick : -1; }

int Context::NextVersion() {
    constexpr int kMax = std::numeric_limits<int>::max();
    if (Version == kMax / 4)
        HVLogger::Error("ClientBattleContext.Version has exceeded the fourth of maximum");
    if (Version == kMax / 2) HVLogger::Error("ClientBattleContext.Version has exceeded the half of maximum");
    if (Version == kMax) HVLogger::Error("ClientBattleContext.Version has exceeded the maximum");
    return ++Version;
}

void Context::SetBattleState(view::BattleState state) {
    s_battleState = state;
    OnBattleStateChanged.Raise(state);
}

void Context::ForciblyFinishBattle() {
    if (!IsBattleForciblyFinished.exchange(true))
        OnBattleForciblyFinished.RaiseGuarded("OnBattleForciblyFinished");
}

}  // namespace zarn::view
