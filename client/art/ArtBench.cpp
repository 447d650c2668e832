#include <benchmark/benchmark.h>

#include "client/art/Portraits.h"
#include "client/art/testing/SampleField.h"
#include "platform/physics/Physics.h"
#include "platform/render/DrawList.h"
#include "platform/render/Graphics.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/window/Screen.h"

namespace zarn::art {
namespace {

struct Stage {
    FrameLoop Loop;
    Scenes AllScenes;
    Screen Display{1280, 720};
};

/// The main thread's own work for that many marching units: animating, culling and gathering.
void PrepareUnits(benchmark::State& state) {
    Stage stage;
    SampleField field(128);
    field.AddArmies(static_cast<int>(state.range()));
    DrawList list;
    for (auto _ : state) {
        stage.Loop.RunFrame();
        list.Clear();
        field.View.Collect(list);
        state.counters["batches"] = static_cast<double>(list.InOrder().size());
    }
}
BENCHMARK(PrepareUnits)->Arg(150)->Arg(400)->Unit(benchmark::kMillisecond);

/// A whole frame of 150 units, read back from the driver, by the size of the map of shadows and the samples.
void DrawUnits(benchmark::State& state) {
    Stage stage;
    SampleField field(128);
    field.AddArmies(150);
    DrawingQuality::Current() = {.ShadowMapSize = static_cast<int>(state.range(0)),
                                 .Samples = static_cast<int>(state.range(1))};
    Graphics::Render(field.View);
    for (auto _ : state) {
        stage.Loop.RunFrame();
        benchmark::DoNotOptimize(Graphics::Render(field.View));
    }
    state.counters["calls"] = Graphics::Counters().DrawCalls;
    state.counters["triangles"] = Graphics::Counters().Triangles;
}
BENCHMARK(DrawUnits)
    ->Args({0, 1})
    ->Args({1024, 1})
    ->Args({2048, 4})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

/// A map of 128 x 128 cells with its trees, and 18 rays onto each cell.
void LoadMap(benchmark::State& state) {
    constexpr int kSize = 128, kRays = 18, kSurface = 1 << 4 | 1 << 12;
    for (auto _ : state) {
        Stage stage;
        const SampleField field(kSize);
        for (int ray = 0; ray < kSize * kSize * kRays; ++ray) {
            const int cell = ray / kRays;
            const Vector3 above =
                Vector3(cell % kSize, 1000, cell / kSize) + static_cast<float>(ray % kRays) / kRays;
            benchmark::DoNotOptimize(CastRay({above, -kUp}, kSurface));
        }
    }
}
BENCHMARK(LoadMap)->Unit(benchmark::kMillisecond);

/// As large as avatars have it.
void MakePortrait(benchmark::State& state) {
    const Stage stage;
    for (auto _ : state) RenderPortrait("Archer", {.Size = 384, .Part = 0.55f});
}
BENCHMARK(MakePortrait)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace zarn::art
