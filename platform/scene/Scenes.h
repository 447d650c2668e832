#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/reactive/Event.h"
#include "platform/reactive/Subscription.h"
#include "platform/scene/SceneObject.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// Scene objects that come and go together.
class Scene {
 public:
    explicit Scene(std::string name) : Name(std::move(name)) {}
    ~Scene();
    Scene(const Scene&) = delete;

    const std::string Name;

    const std::vector<std::shared_ptr<SceneObject>>& Roots() const { return m_roots; }
    template <class T>
    std::vector<T*> GetComponents(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        for (const auto& root : m_roots) {
            if (!root->IsActive() && inactive == Inactive::Skip) continue;
            for (T* component : root->GetComponentsInChildren<T>(inactive)) found.push_back(component);
        }
        return found;
    }

 private:
    friend class SceneObject;
    friend class Scenes;
    friend class Transform;
    std::vector<std::shared_ptr<SceneObject>> m_roots;
};

/// The scenes that are loaded, and the driver of their components: it gives them their callbacks in every
/// frame of the loop. The newest one that exists is the current one.
class Scenes : public Ambient<Scenes> {
 public:
    static constexpr const char* AmbientName = "scene";
    using Maker = std::function<void(Scene&)>;

    Scenes();
    ~Scenes();

    /// Says how the objects of a scene are made when it is loaded by its name.
    void Register(std::string name, Maker make);
    /// Replaces all loaded scenes but the one of the surviving objects. An unknown name throws and changes
    /// nothing.
    void Load(const std::string& name);
    Scene& Active() const { return *m_active; }
    Scene& Survivors() const { return *m_survivors; }

    Event<Scene&> Loaded;
    Event<Scene&> Unloaded;  // its objects are gone already
    Event<Scene&> ActiveChanged;

    void SendPause(bool paused);
    void SendFocus(bool focused);
    void SendQuit();
    void SendLowMemory();

 private:
    friend class Component;
    friend class SceneObject;

    void RunUpdate();
    void RunLateUpdate();
    void RunEndOfFrame();
    template <class Call>
    void ForEachRunning(std::string_view what, Call call);

    std::map<std::string, Maker> m_makers;
    std::unique_ptr<Scene> m_survivors, m_active;
    /// Every component that gets callbacks, in the order in which they were enabled; null where one left.
    std::vector<std::shared_ptr<Component>> m_running;
    std::vector<std::shared_ptr<SceneObject>> m_doomed;
    CompositeDisposable m_callbacks;
};

}  // namespace zarn
