#include <benchmark/benchmark.h>

#include "platform/scene/SceneObject.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

class Mover : public Component {
 protected:
    void OnUpdate() override { GetTransform().SetLocalPosition({m_x += 1, 0, 0}); }

 private:
    float m_x = 0;
};

/// One frame of 10,000 objects with a component each.
void UpdateObjects(benchmark::State& state) {
    FrameLoop loop;
    Scenes scenes;
    for (int i = 0; i < 10'000; ++i) SceneObject::Create("Mover").AddComponent<Mover>();
    loop.RunFrame();
    for (auto _ : state) loop.RunFrame();
}
BENCHMARK(UpdateObjects)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn
