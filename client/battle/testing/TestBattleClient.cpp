#include "client/battle/testing/TestBattleClient.h"

#include <thread>

#include "client/app/ProjectInstaller.h"
#include "client/app/config/ClientContext.h"
#include "client/app/shell/BuildUtils.h"
#include "client/app/shell/SceneUtils.h"
#include "client/battle/dialogs/ScriptLayouts.h"
#include "client/battle/entry/BattleScenes.h"
#include "client/battle/entry/loading/BattleLoadingService.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/logic/thread/AICommandLog.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/DebugUtils.h"
#include "platform/device/Files.h"
#include "server/content/missions/Mission.h"
#include "server/game/Profile.h"
#include "shared/battle/results/Checksums.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/units/Unit.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/history/BattleHistory.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::view {
namespace {

using namespace std::chrono_literals;
using Context = ClientBattleContext;

constexpr auto kPatience = 180s;
constexpr int kAccountId = 77;
constexpr const char* kRecording = "recorded.lgc";

}  // namespace

void NoteChecksums(const Battle& battle, Checksums& checksums) {
    if (!battle.CrcLast) return;
    for (const Ref<CRCInfo>& record : battle.Crcs) {
        if (record->Tick <= 0 || record->Tick > battle.CrcLast->Tick) continue;
        checksums[record->Tick] =
            fmt::format("{}/{}/{}", record->CrcEconomic, record->CrcTactic, record->CrcCommands);
    }
}

TestBattleClient::TestBattleClient(int tickLength) {
    DebugUtils::SetMainThread(std::this_thread::get_id());
    ApplicationUtils::ClassInitiate(RuntimePlatform::Android);  // keeps its log in the data folder
    LogicExecutor::StartingProcessLogicTimeout = tickLength;
    Platform.Resources.AddFolder(InstallationFolder() / "client/resources");
    InstallProject(Services());
    Services().Start();
    HVLogger::SetInstance(Log);
    ClientContext::SetAccountId(kAccountId);
    SetOfflineTexts(server::Content::Standard().Texts());
    for (const ZarnScene scene : {ZarnScene::Logon, ZarnScene::Main}) {
        Scenes::Current().Register(SceneUtils::GetSceneName(scene),
                                   [=, this](Scene&) { ReachedScene = scene; });
        Platform.Containers.Register(SceneUtils::GetSceneName(scene), [](Container&) {});
    }
}

TestBattleClient::~TestBattleClient() {
    LogicExecutor::StartingProcessLogicTimeout = LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT;
    BuildUtils::IsEditor = false;
    ApplicationUtils::ClassInitiate();
}

void TestBattleClient::StartOffline(std::string_view name, const std::function<void(Battle&)>& change) {
    server::Mission mission(name);
    for (server::SideSetup& side : std::span(mission.Sides).subspan(1)) {
        if (side.PlayerType == PlayerTypeEnum::ALIVE) side.PlayerType = PlayerTypeEnum::BOT_HIDDEN;
    }
    const Ref<Battle> battle = mission.Build();
    if (change) change(*battle);
    StartOffline(name, battle);
}

void TestBattleClient::StartOffline(std::string_view name, const Ref<Battle>& battle) {
    const server::Content& content = server::Content::Standard();
    ReachedScene = ZarnScene::None;
    StartOfflineBattle(battle, content.Find<MissionDescription>(content.IdOf<MissionDescription>(name)), 1,
                       Services());
    RunUntil([this] { return Context::BattleState() == BattleState::Run || !Errors().empty(); });
}

void TestBattleClient::StartRecording(std::string_view name) {
    std::shared_ptr<AICommandLogWriter> writer;
    StartOffline(name, [&](Battle& battle) {
        const auto info = InitializationBattleInfo::Factory::CreateForPve(&battle, 1);
        writer = std::make_shared<AICommandLogWriter>(*info, InitializationBattleMapInfo{},
                                                      Folder.Path / kRecording);
    });
    Context::LogicExecutor->LookAtBattle([&](const Battle& battle) {
        writer->SetLogicVersion(battle.Version);
        Context::LogicExecutor->SetAICommandLogWriter(std::move(writer));
    });
}

void TestBattleClient::WatchRecording(int sideId) {
    const auto card = New<PublicBattleCard>();
    card->BattleId = "recorded";
    card->Description = Context::Description->Mission;
    card->Duration = Context::CurrentTick();
    const auto side = card->Sides.Add(New<PublicExtendedBattleSideHistory>());
    side->Side = side->Alliance = 1;
    side->AccountId = kAccountId;
    side->Faction = Context::OwnSide.Faction;
    const Ref<PublicAccount> account =
        server::PublicAccountOf({.Id = kAccountId, .Name = "Tester"}, server::Content::Standard());
    AICommandHelper::SendSideSurrender();
    RunUntil([this] { return ReachedScene == ZarnScene::Logon; });

    const std::string file = ReadFile(Folder.Path / kRecording).value();
    Load({nullptr, {}, GoToReplayInfo{card, {file.begin(), file.end()}, 0, {{kAccountId, account}}, sideId}});
    RunUntil([] { return Context::BattleState() == BattleState::Run; });
}

void TestBattleClient::Load(ToBattleData data) {
    ReachedScene = ZarnScene::None;
    Forget(Services().Resolve<IBattleLoadingService>()->LaunchBattleLoadingSceneAsync(std::move(data)));
}

void TestBattleClient::RunFrame() {
    std::this_thread::sleep_for(4ms);
    const auto now = std::chrono::steady_clock::now();
    Platform.Loop.RunFrame(now - std::exchange(m_lastFrame, now));
    if (SkipsDialogs && Context::IsLogicPausedForGraphic && ScriptLayoutSet::Exists())
        ScriptLayouts().CloseDialogs();
}

void TestBattleClient::RunUntil(const std::function<bool()>& isReached) {
    for (const auto end = std::chrono::steady_clock::now() + kPatience; !isReached(); RunFrame()) {
        if (std::chrono::steady_clock::now() > end)
            throw TimeoutException(
                fmt::format("At tick {}, after: {}", Context::CurrentTick(), fmt::join(Errors(), "; ")));
    }
}

void TestBattleClient::RunToTick(int tick) {
    RunUntil([=] { return Context::CurrentTick() >= tick; });
}

void TestBattleClient::NoteChecksums(Checksums& checksums) const {
    Context::LogicExecutor->LookAtBattle(
        [&](const Battle& battle) { view::NoteChecksums(battle, checksums); });
}

void TestBattleClient::GiveSomeOrder() const {
    std::vector<int> units;
    Point2I cell;
    Context::LogicExecutor->LookAtBattle([&](const Battle& battle) {
        for (const Ref<Unit>& unit : battle.OwnSide->Units) {
            if (unit && unit->Life > 0) units.push_back(unit->Id);
        }
        const int tick = battle.GlobalTick;
        cell = {20 + tick % 7, 20 + tick % 11};
    });
    AICommandHelper::SendUnitsMove(units, cell, UnitMoveStyle::Forced, UnitSpeedMoveStyle::DifferentSpeed,
                                   UnitReachStyle::Default);
}

std::vector<std::string> TestBattleClient::Errors() {
    std::vector<std::string> errors;
    for (const std::string& entry : Log.Copy()) {
        // A long frame tells of the machine's load, not of the battle.
        if (entry.ends_with("ANR Detected")) continue;
        // A worker who is called from his work can reach his next place a tick before he has reserved it.
        // Whether he does depends on the tick of the order. The trials of the server watch the schedules.
        if (entry.contains("Dynamic is not present on scheduled cell")) continue;
        if (entry.starts_with("E ") || entry.starts_with("C ")) errors.push_back(entry.substr(2));
    }
    return errors;
}

}  // namespace zarn::view
