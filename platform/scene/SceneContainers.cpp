#include "platform/scene/SceneContainers.h"

namespace zarn {

SceneContainers::SceneContainers() {
    Scenes& scenes = Scenes::Current();
    scenes.Preparing.Add(this, &SceneContainers::Install);
    scenes.SceneLoaded.Add(this, &SceneContainers::Start);
    scenes.Unloading.Add(this, &SceneContainers::End);
}

SceneContainers::~SceneContainers() {
    Scenes& scenes = Scenes::Current();
    scenes.Preparing.Remove(this, &SceneContainers::Install);
    scenes.SceneLoaded.Remove(this, &SceneContainers::Start);
    scenes.Unloading.Remove(this, &SceneContainers::End);
    m_containers.clear();
}

Container* SceneContainers::Of(const Scene& scene) const {
    const auto found = m_containers.find(&scene);
    return found == m_containers.end() ? nullptr : found->second.get();
}

void SceneContainers::Register(std::string scene, Installer install) {
    m_installers[std::move(scene)] = std::move(install);
}

void SceneContainers::Load(const std::string& scene, Installer extra) {
    Scenes::Current().Load(scene);
    m_extras.emplace(scene, std::move(extra));
}

Task<> SceneContainers::LoadBeside(std::string scene, Installer extra) {
    const Task<> loading = Scenes::Current().LoadBeside(scene);
    if (!loading.IsDone()) m_extras.emplace(scene, std::move(extra));
    co_await loading;
}

void SceneContainers::Install(Scene& scene) {
    const auto installer = m_installers.find(scene.Name);
    const auto extra = m_extras.find(scene.Name);
    const Installer handedOn = extra == m_extras.end() ? nullptr : std::move(extra->second);
    if (extra != m_extras.end()) m_extras.erase(extra);
    if (installer == m_installers.end() && !handedOn) return;

    Container& container = *(m_containers[&scene] = std::make_unique<Container>(&m_root));
    try {
        if (handedOn) handedOn(container);
        if (installer != m_installers.end()) installer->second(container);
    } catch (...) {
        // What is only half bound does not start. The empty container stays: objects that were made
        // meanwhile may refer to it until the scene ends.
        container.Dispose();
        throw;
    }
    for (const auto& root : std::vector(scene.Roots())) root->Inject(container);
}

void SceneContainers::Start(Scene& scene) {
    if (Container* container = Of(scene)) container->Start();
}

void SceneContainers::End(Scene& scene) {
    // The services may still look for their container while they end.
    if (Container* container = Of(scene)) container->Dispose();
    m_containers.erase(&scene);
}

}  // namespace zarn
