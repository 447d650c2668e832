#pragma once
#include <type_traits>
#include <utility>

#include "platform/scene/SceneObject.h"
#include "platform/values/Failures.h"

// Classes of which there is one object, that everybody finds.

namespace zarn {

/// Made when it is first asked for, by whatever thread.
template <class T>
class Singleton {
 public:
    static T& Instance() {
        static T instance;
        return instance;
    }
};

namespace detail {

/// The first component of its class is the singleton until it is destroyed; the scene objects of later ones
/// go at once. What others get as the instance may be an object of its own, see CreateInstance.
template <class TSceneComponent, class TInstance, bool OutlivesScenes>
class SingletonComponent : public Component {
 public:
    /// Null while there is none.
    static TInstance* Instance() { return s_instance; }

 protected:
    virtual void OnSingletonAwake() {}
    virtual void OnSingletonStart() {}
    virtual void OnSingletonDestroy() {}
    /// Called after OnSingletonAwake where the component itself is not the instance. The component keeps what
    /// it makes.
    virtual TInstance* CreateInstance() { return nullptr; }

    void OnCreated() final {
        if (s_primary) return Object().Destroy();
        s_primary = this;
        if (OutlivesScenes) Object().SurviveSceneLoads();
        if constexpr (std::is_base_of_v<TInstance, TSceneComponent>) {
            s_instance = static_cast<TSceneComponent*>(this);
            OnSingletonAwake();
        } else {
            OnSingletonAwake();
            s_instance = CreateInstance();
        }
    }
    void OnFirstFrame() final {
        if (s_primary == this) OnSingletonStart();
    }
    void OnDestroyed() final {
        if (s_primary != this) return;
        Guarded("The end of a singleton failed", [this] { OnSingletonDestroy(); });
        s_primary = nullptr;
        s_instance = nullptr;
    }

 private:
    static inline SingletonComponent* s_primary = nullptr;
    static inline TInstance* s_instance = nullptr;
};

}  // namespace detail

/// Lives as long as the application: `class SoundPlayer : public SceneComponentSingleton<SoundPlayer>`.
template <class TSceneComponent, class TInstance = TSceneComponent>
using SceneComponentSingleton = detail::SingletonComponent<TSceneComponent, TInstance, true>;

/// Lives as long as its scene.
template <class TSceneComponent, class TInstance = TSceneComponent>
using SceneComponentSceneSingleton = detail::SingletonComponent<TSceneComponent, TInstance, false>;

/// Whoever runs routines for others.
class IFrameRoutineRunner {
 public:
    virtual ~IFrameRoutineRunner() = default;
    virtual RoutineHandle StartRoutine(Routine routine) = 0;
    virtual void StopRoutine(const RoutineHandle& handle) = 0;
    virtual void StopAllRoutines() = 0;
};

/// Runs the routines of objects that are no components, until the scene ends.
class TimedRoutineStarterSingleton : public SceneComponentSceneSingleton<TimedRoutineStarterSingleton>,
                                     public IFrameRoutineRunner {
 public:
    /// There must be a starter in the scene.
    static RoutineHandle Start(Routine routine);
    static void Stop(const RoutineHandle& handle);

    RoutineHandle StartRoutine(Routine routine) override {
        return Component::StartRoutine(std::move(routine));
    }
    void StopRoutine(const RoutineHandle& handle) override { Component::StopRoutine(handle); }
    void StopAllRoutines() override { Component::StopAllRoutines(); }
};

}  // namespace zarn
