#include <benchmark/benchmark.h>

#include "platform/motion/TransformTweens.h"
#include "platform/scene/Scenes.h"

namespace zarn {
namespace {

/// One frame with that many endless tweens: half of them scale, half move along one axis, each under an
/// object of its own as in a screen full of animated cells.
void RunningTweens(benchmark::State& state) {
    FrameLoop loop(FrameLoop::RealTime::Frames);
    const Scenes scenes;
    const Tweens tweens;
    for (int i = 0; i < state.range(0); ++i) {
        Transform& place = SceneObject::Create("Cell").GetTransform();
        const TweenSettings settings{.Loops = kEndless, .Loop = LoopKind::ThereAndBack};
        if (i % 2 == 0) {
            ScaleTo(place, Vector3(2), Seconds(0.3 + i * 0.001), settings);
        } else {
            MoveLocalTo(place, Axis::Y, 100, Seconds(0.3 + i * 0.001), settings);
        }
    }
    for (auto _ : state) loop.RunFrame();
}
BENCHMARK(RunningTweens)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zarn
