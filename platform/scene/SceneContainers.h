#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "platform/injection/Container.h"
#include "platform/reactive/Event.h"
#include "platform/scene/Scenes.h"

namespace zarn {

/// The containers of services: one lives as long as the application, and every scene gets a child of it for
/// as long as it is loaded.
///
/// The order for a new scene: its objects are made, its container is filled, the objects get their services,
/// they are created, and then the container starts. The services of an ending scene end before its objects.
class SceneContainers : public Ambient<SceneContainers>, public EventListener {
 public:
    static constexpr const char* AmbientName = "service container";
    using Installer = std::function<void(Container&)>;

    SceneContainers();
    ~SceneContainers();

    /// The one of the application. Whoever fills it also starts it.
    Container& Root() { return m_root; }
    /// The one of a loaded scene; null when there is none.
    Container* Of(const Scene& scene) const;

    /// Says what a scene binds.
    void Register(std::string scene, Installer install);
    /// Loads the scene alone. `extra` runs before the scene's own bindings: what it binds is handed on to the
    /// scene.
    void Load(const std::string& scene, Installer extra = nullptr);
    Task<> LoadBeside(std::string scene, Installer extra = nullptr);

 private:
    void Install(Scene& scene);
    void Start(Scene& scene);
    void End(Scene& scene);

    Container m_root;
    std::map<std::string, Installer> m_installers;
    std::multimap<std::string, Installer> m_extras;  // of scenes that are on their way
    std::map<const Scene*, std::unique_ptr<Container>> m_containers;
};

}  // namespace zarn
