/*
 * Measures the time of a frame while a list is dragged, from pointer input through the frame loop
 * to drawing. It first runs the same drag unmeasured until the list is warm, then counts from
 * there how far the list moved, what was allocated and how many rows were made.
 */
#include <benchmark/benchmark.h>

#include "client/demo/DemoScreen.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/AllocationCount.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/UiTree.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

/// A finger drags the list of the demo screen up and down. Once warm, no frame makes rows or allocates.
void DragTheRecycledList(benchmark::State& state) {
    FrameLoop loop;
    Screen screen(1280, 720);
    UserInput input;
    Scenes scenes;
    EventSystem events;
    BuiltInResources resources;
    resources.AddFolder("client/resources");
    DemoScreen& demo = DemoScreen::Create();
    Picture picture(1280, 720);
    Painter painter(picture);

    int frame = 0;
    const auto drag = [&] {
        // 40 frames upwards and, every other time, 40 downwards; a sweep passes some 40 rows.
        const int step = frame % 40, sweep = frame / 40 % 2;
        // y runs from 40 to 625 in one sweep and from 640 to 55 in the next, 15 a frame.
        const auto y = static_cast<float>(sweep == 0 ? 40 + step * 15 : 640 - step * 15);
        if (step == 0) input.PointerDown(0, {300, y});
        input.PointerMove(0, {300, y});
        if (step == 39) input.PointerUp(0, {300, y});
        loop.RunFrame();
        DrawUi(painter);
        ++frame;
    };
    // 2000 frames are 50 whole sweeps, so the measured part begins with a new touch.
    for (int i = 0; i < 2000; ++i) drag();
    const int holders = demo.List().HoldersMade();
    const long allocations = g_allocationCount;
    double before = demo.List().ContentInsetFromStart(), moved = 0;
    for (auto _ : state) {
        drag();
        const double now = demo.List().ContentInsetFromStart();
        // Absolute steps are summed, as sweeps in opposite directions would cancel out.
        moved += std::abs(now - before);
        before = now;
    }
    // Taken before the counters are filled, because adding them to their map allocates too.
    const long allocated = g_allocationCount - allocations;
    state.counters["moved a frame"] = moved / static_cast<double>(state.iterations());
    state.counters["allocations"] = static_cast<double>(allocated);
    state.counters["rows made"] = demo.List().HoldersMade() - holders;
}
BENCHMARK(DragTheRecycledList)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn
