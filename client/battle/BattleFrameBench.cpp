#include <benchmark/benchmark.h>

#include <thread>

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/TestMission.h"
#include "platform/draw/KeptLayer.h"
#include "platform/render/Camera.h"
#include "platform/render/Graphics.h"
#include "platform/testing/FrameCosts.h"
#include "platform/ui/UiTree.h"

namespace zarn::view {
namespace {

using namespace std::chrono_literals;

constexpr int kTicksToMeet = 30;

/// Two armies with that many units between them run into each other under the player's eyes.
constexpr const char* kArmies = R"([
    {{"Do": "Building", "TypeId": "Headquarters", "At": "Headquarters"}},
    {{"For": [2], "Steps": [{{"Do": "Building", "TypeId": "Barracks", "At": "Camp"}}]}},
    {{"Do": "FogOpener", "X": 18, "Y": 15, "W": 15, "Tick": -1}},
    {{"Do": "CameraSet", "X": 18, "Y": 15}},
    {{"Do": "TroopDrop", "X": 12, "Y": 17, "Orient": -1, "Units": {0}}},
    {{"Do": "TroopMove", "X": 24, "Y": 14}},
    {{"For": [2], "Steps": [
        {{"Do": "TroopDrop", "X": 24, "Y": 14, "Orient": -1, "Base": 2, "Units": {0}}},
        {{"Do": "TroopMove", "X": 12, "Y": 17}}]}}])";

void StartFight(TestBattleClient& client, int units) {
    const int army = units / 2, few = army / 10;
    const std::string troop =
        fmt::format(R"([["Caster", {0}], ["Flyer", {0}], ["Ranged", {1}], ["Melee", {2}]])", few, 3 * few,
                    army - 5 * few);
    StartOnTutorialMap(client, fmt::format(fmt::runtime(kArmies), troop), "[]");
    client.RunToTick(kTicksToMeet);
}

/// The main thread's own work at 60 frames a second. With 400 units `frame` should stay under 4 ms: it is the
/// sum of `views` (their commands, the views and the HUD), `scene` (culling, and handing over to OpenGL) and
/// `layer` (painting the user interface, and handing that over). The first run after a change to the shaders
/// also pays for compiling them.
void FightingFrames(benchmark::State& state) {
    TestBattleClient client(LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT);
    StartFight(client, static_cast<int>(state.range()));
    state.counters["units_first"] = Entities().Units.Count();
    DrawingQuality::Current() = {.OnlyHandsOver = true};
    KeptLayer kept;
    DrawScreenIntoWindow(kept);
    FrameCosts frame, views, scene, layer;
    auto last = std::chrono::steady_clock::now();
    for (auto _ : state) {
        std::this_thread::sleep_until(last + 16667us);
        const auto now = std::chrono::steady_clock::now();
        frame.Measure([&] {
            views.Measure([&] { client.Platform.Loop.RunFrame(now - std::exchange(last, now)); });
            scene.Measure([] {
                Graphics::ClearWindow();
                for (Camera* camera : Camera::All()) camera->DrawIntoWindow();
            });
            layer.Measure([&] {
                DrawUi(kept);
                Graphics::BlendIntoWindow(kept);
            });
        });
    }
    frame.Report(state, "frame");
    views.Report(state, "views");
    scene.Report(state, "scene");
    layer.Report(state, "layer");
    state.counters["calls"] = Graphics::Counters().DrawCalls;
    state.counters["units_last"] = Entities().Units.Count();
}
BENCHMARK(FightingFrames)->Arg(150)->Arg(400)->Iterations(300)->Unit(benchmark::kMillisecond);

/// All that a frame of 150 units takes, with the driver's threads, by the size of the map of shadows. Reading
/// the picture back stands for showing it. It should pass in 33 ms.
void WholeFrames(benchmark::State& state) {
    TestBattleClient client(LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT);
    StartFight(client, 150);
    DrawingQuality::Current() = {.ShadowMapSize = static_cast<int>(state.range())};
    KeptLayer kept;
    DrawScreenIntoWindow(kept);
    auto last = std::chrono::steady_clock::now();
    FrameCosts mainThread;
    for (auto _ : state) {
        const auto now = std::chrono::steady_clock::now();
        mainThread.Measure([&] {
            client.Platform.Loop.RunFrame(now - std::exchange(last, now));
            DrawScreenIntoWindow(kept);
            benchmark::DoNotOptimize(Graphics::ReadWindow());
        });
    }
    mainThread.Report(state, "main_thread");
    state.counters["calls"] = Graphics::Counters().DrawCalls;
    state.counters["triangles"] = Graphics::Counters().Triangles;
}
BENCHMARK(WholeFrames)
    ->Arg(0)
    ->Arg(1024)
    ->Iterations(150)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn::view
