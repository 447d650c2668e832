#include <benchmark/benchmark.h>

#include "core/pools/SceneObjectPoolController.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

class Effect final : public Component, public IReusable {
 public:
    TYPE_NAME("Effect")
    void Create() override {}
    void Destroy() override {}
};

/// A shot of three objects; with the pool it is taken and returned, without it copied and destroyed.
void Shots(benchmark::State& state, bool isPooled) {
    FrameLoop loop;
    Scenes scenes;
    SceneObject& holder = SceneObject::Create("templates");
    holder.SetActive(false);
    SceneObject& shot = SceneObject::Create("Shot", &holder.GetTransform());
    shot.AddComponent<Effect>();
    for (const char* name : {"Flash", "Smoke"}) {
        SceneObject::Create(name, &shot.GetTransform()).AddComponent<Effect>();
    }
    auto& pool = SceneObject::Create("pool").AddComponent<SceneObjectPoolController>();
    pool.Initiate();
    for (auto _ : state) {
        if (isPooled) {
            pool.Destroy(*pool.Instantiate(shot, {}), true);
        } else {
            SceneObject::Copy(shot).DestroyNow();
        }
    }
}
BENCHMARK_CAPTURE(Shots, Pooled, true);
BENCHMARK_CAPTURE(Shots, Copied, false);

}  // namespace
}  // namespace zarn
