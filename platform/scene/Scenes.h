#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/reactive/Event.h"
#include "platform/reactive/Subscription.h"
#include "platform/scene/SceneObject.h"
#include "platform/tasks/Task.h"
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
    void DestroyObjects();

    std::vector<std::shared_ptr<SceneObject>> m_roots;
    /// Nothing is active in a scene that sleeps: its objects exist and wait for their services.
    bool m_sleeps = false;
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
    /// Early in the next frame, replaces all loaded scenes but the one of the surviving objects. An unknown
    /// name throws and changes nothing.
    void Load(const std::string& name);
    /// Early in the next frame, adds a scene to those that are loaded. The active scene stays the same one.
    Task<> LoadBeside(std::string name);
    /// Ends one scene early in the next frame; the active one cannot end alone.
    Task<> Unload(std::string name);

    /// Ends everything in a scene at once, its services too. The scene stays, and is empty.
    void Clear(Scene& scene);

    Scene& Active() const { return *m_active; }
    /// New objects go to the active scene.
    void Activate(const std::string& name);
    Scene& Survivors() const { return *m_survivors; }
    /// Everything that is loaded, without the surviving objects.
    const std::vector<std::unique_ptr<Scene>>& Loaded() const { return m_loaded; }
    /// A loaded scene; null when there is none of that name.
    Scene* Find(const std::string& name) const;

    // The turn of a scene, in this order.
    Event<Scene&> Unloading;                          // everything in the old one still works
    Event<Scene&> Unloaded;                           // its objects are gone
    Event<const std::string&, Scene&> ActiveChanged;  // the name of the old one, and the new one, still empty
    Event<Scene&> Preparing;                          // the new objects exist, and none is created yet
    Event<Scene&> SceneLoaded;

    void SendPause(bool paused);
    void SendFocus(bool focused);
    void SendQuit();
    void SendLowMemory();

 private:
    friend class Component;
    friend class SceneObject;

    /// What a component may need in a frame.
    enum Needs : std::uint8_t {
        kNothing = 0,
        kMessages = 1,  // of a pause and the like: all do
        kFirstFrame = 2,
        kUpdate = 4,
        kLateUpdate = 8,
        kRoutines = 16
    };

    void AddRunning(Component& component);
    void RemoveRunning(Component& component);
    void SetNeed(const Component& component, Needs need, bool isThere);
    void CloseGaps();
    const Maker& FindMaker(const std::string& name) const;
    void Make(const std::string& name, bool becomesActive);
    void SetActive(Scene& scene);
    void RunUpdate();
    void RunLateUpdate();
    void RunEndOfFrame();
    void StepRoutines(Component& component, RoutineStep step);
    /// Calls those that need any of these.
    void ForEachRunning(int needs, std::string_view what, auto call);

    std::map<std::string, Maker> m_makers;
    std::unique_ptr<Scene> m_survivors;
    std::vector<std::unique_ptr<Scene>> m_loaded;
    Scene* m_active;
    std::vector<std::function<void()>> m_requests;  // for the next frame
    /// Every component that gets callbacks, in the order in which they were enabled; null where one has left.
    /// A battle has tens of thousands, and most need nothing in a frame, so that they are not even looked at.
    std::vector<std::shared_ptr<Component>> m_running;
    std::vector<std::uint8_t> m_needs;  // of each of them
    std::vector<std::shared_ptr<SceneObject>> m_doomed;
    CompositeDisposable m_callbacks;
};

}  // namespace zarn
