#pragma once
#include <memory>
#include <vector>

#include "platform/scene/Live.h"
#include "platform/scene/Routine.h"
#include "platform/tasks/Cancellation.h"
#include "platform/values/Named.h"

namespace zarn {

class Scene;
class SceneObject;
class Transform;

/// The copies of a tree, by what they are copies of; components use it to refer to their own tree.
class CopyMap;

/// What gives a scene object its behaviour. A class derives from it, overrides the callbacks it needs, and is
/// added with `object.AddComponent<T>()`. It has a constructor without arguments; services arrive through a
/// `Construct(...)` member, which the container calls before OnCreated.
///
/// The order of the callbacks: Construct, OnCreated, OnEnabled, OnFirstFrame, OnUpdate. OnCreated comes when
/// the object is active for the first time, and OnDestroyed only if it came.
class Component : public std::enable_shared_from_this<Component>, public Named {
 public:
    Component() = default;
    /// Copies what a template says of the component, not its place in the scene.
    Component(const Component&) : enable_shared_from_this(), Named() {}
    Component& operator=(const Component&) = delete;

    SceneObject& Object() const;
    Transform& GetTransform() const;

    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    /// Enabled, on an object that is active.
    bool IsActiveAndEnabled() const { return m_runningIndex >= 0; }
    bool IsDestroyed() const { return m_destroyed; }

    /// Cancelled when the component is destroyed.
    CancellationToken DestroyToken();

    /// Runs the steps of a routine, the first ones at once. It ends with the component or its object, or when
    /// the object is deactivated.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(const RoutineHandle& handle);
    void StopAllRoutines();

 protected:
    /// A new component stands on its object, but has no services yet. Copies do not get this.
    virtual void OnAttached() {}
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    /// The component is a copy: references into the template's tree become references into its own.
    virtual void OnCopied(const CopyMap&) {}

    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationFocus(bool /*focused*/) {}
    virtual void OnApplicationQuit() {}
    virtual void OnLowMemory() {}

 private:
    // To be overridden like the others. These two only say that the component need not be called again.
    virtual void OnUpdate();
    virtual void OnLateUpdate();

    friend class Scenes;
    friend class SceneObject;
    void UpdateRunning(bool objectIsActive);
    void StepRoutines(RoutineStep step);

    SceneObject* m_object = nullptr;
    std::vector<std::shared_ptr<RunningRoutine>> m_routines;
    std::unique_ptr<CancellationTokenSource> m_destroySource;
    int m_runningIndex = -1;  // its place in the list of the components that get callbacks
    bool m_enabled = true;
    bool m_created = false;
    bool m_hadFirstFrame = false;
    bool m_destroyed = false;
};

}  // namespace zarn
