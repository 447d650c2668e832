/*
 * Moves a component between running and resting and keeps its routines. UpdateRunning works out
 * whether the component should run, and on a change tells Scenes first and then calls OnEnabled or
 * OnDisabled. Callbacks and routine steps run inside Guarded and may change the component
 * themselves, so state is set before a call and looked at again after it.
 */
#include "platform/scene/Component.h"

#include <boost/container/small_vector.hpp>

#include "platform/scene/Scenes.h"
#include "platform/values/Failures.h"

namespace zarn {

SceneObject& Component::Object() const {
    if (!m_object) throw NullReferenceException("The component is on no object");
    return *m_object;
}

Transform& Component::GetTransform() const { return Object().GetTransform(); }

void Component::SetEnabled(bool enabled) {
    m_enabled = enabled;
    if (m_object) UpdateRunning(m_object->IsActive());
}

CancellationToken Component::DestroyToken() {
    if (!m_destroySource) {
        m_destroySource = std::make_unique<CancellationTokenSource>();
        // A token first asked for after the destruction is cancelled from the start.
        if (m_destroyed) m_destroySource->Cancel();
    }
    return m_destroySource->Token();
}

void Component::UpdateRunning(bool objectIsActive) {
    const auto self = shared_from_this();  // a callback may take the component off its object
    if (objectIsActive && !m_created && !m_destroyed) {
        // Set before the call, so that an OnCreated that leads back here does not run twice.
        m_created = true;
        Guarded("OnCreated failed", [this] { OnCreated(); });
        objectIsActive = m_object && m_object->IsActive();  // it may have hidden its own object
    }
    const bool shouldRun = objectIsActive && m_enabled && !m_destroyed;
    // Also ends the outer call when a callback has already brought about the wanted state.
    if (shouldRun == IsActiveAndEnabled()) return;

    Scenes& scenes = Scenes::Current();
    if (shouldRun) {
        scenes.AddRunning(*this);
        Guarded("OnEnabled failed", [this] { OnEnabled(); });
    } else {
        scenes.RemoveRunning(*this);
        Guarded("OnDisabled failed", [this] { OnDisabled(); });
        // Disabling the component alone leaves its routines in place.
        if (!objectIsActive) StopAllRoutines();
    }
}

void Component::OnUpdate() { Scenes::Current().SetNeed(*this, Scenes::kUpdate, false); }
void Component::OnLateUpdate() { Scenes::Current().SetNeed(*this, Scenes::kLateUpdate, false); }

RoutineHandle Component::StartRoutine(Routine routine) {
    const RoutineHandle running = std::make_shared<RunningRoutine>(std::move(routine));
    // Listed before its first steps, so that these can already stop it.
    m_routines.push_back(running);
    Scenes::Current().SetNeed(*this, Scenes::kRoutines, true);
    Guarded("A routine failed", [&] { running->Resume(); });
    return running;
}

void Component::StopRoutine(const RoutineHandle& handle) {
    if (!handle) return;
    handle->Stop();
    std::erase(m_routines, handle);
}

void Component::StopAllRoutines() {
    // The list is emptied first, so a Stop that starts or stops routines does not disturb this
    // loop.
    for (const auto& routine : std::exchange(m_routines, {})) routine->Stop();
}

void Component::StepRoutines(RoutineStep step) {
    // A step may start or stop others.
    const boost::container::small_vector<RoutineHandle, 4> routines(m_routines.begin(), m_routines.end());
    for (const auto& routine : routines) Guarded("A routine failed", [&] { routine->Step(step); });
    std::erase_if(m_routines, [](const auto& routine) { return routine->IsOver(); });
}

}  // namespace zarn
