/*
 * Compares the cost of reusing objects through SceneObjectPoolController with that of copying and
 * destroying them. Both variants run the same loop on the same template, and a flag chooses how
 * objects are obtained and given up.
 */
#include <benchmark/benchmark.h>

#include "core/pools/SceneObjectPoolController.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

class Effect final : public Component, public IReusable {
 public:
    // Empty, so that what is measured is the work of finding and calling the components.
    void Create() override {}
    void Destroy() override {}
};

/// Frames with 100 shots of three objects, which are taken from a pool and returned, or copied and destroyed.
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
    std::vector<SceneObject*> shots(100);
    for (auto _ : state) {
        for (SceneObject*& taken : shots) {
            taken = isPooled ? pool.Instantiate(shot, {}) : &SceneObject::Copy(shot);
        }
        for (SceneObject* taken : shots) isPooled ? pool.Destroy(*taken) : taken->Destroy();
        // Returned objects become idle only in the controller's late update; without a frame here
        // the next iteration would find none and copy the template again.
        loop.RunFrame();
    }
}
BENCHMARK_CAPTURE(Shots, Pooled, true);
BENCHMARK_CAPTURE(Shots, Copied, false);

}  // namespace
}  // namespace zarn
