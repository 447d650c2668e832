#include "platform/scene/Scenes.h"

#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {

Scene::~Scene() {
    while (!m_roots.empty()) m_roots.back()->DestroyNow();
}

Scenes::Scenes() : m_survivors(std::make_unique<Scene>("Survivors")), m_active(std::make_unique<Scene>("")) {
    FrameLoop& loop = FrameLoop::Current();
    m_callbacks += loop.Add(FramePoint::Update, FrameOrder::Scene, [this] { RunUpdate(); });
    m_callbacks += loop.Add(FramePoint::LateUpdate, FrameOrder::Scene, [this] { RunLateUpdate(); });
    m_callbacks += loop.Add(FramePoint::EndOfFrame, FrameOrder::Last, [this] { RunEndOfFrame(); });
}

Scenes::~Scenes() {
    m_doomed.clear();
    m_active.reset();
    m_survivors.reset();
}

void Scenes::Register(std::string name, Maker make) { m_makers[std::move(name)] = std::move(make); }

void Scenes::Load(const std::string& name) {
    const auto maker = m_makers.find(name);
    if (maker == m_makers.end()) throw ArgumentException("There is no scene '" + name + "'");

    while (!m_active->m_roots.empty()) m_active->m_roots.back()->DestroyNow();
    Unloaded.RaiseGuarded("A handler of an unloaded scene failed", *m_active);
    m_active = std::make_unique<Scene>(name);
    maker->second(*m_active);
    Loaded.RaiseGuarded("A handler of a loaded scene failed", *m_active);
    ActiveChanged.RaiseGuarded("A handler of the active scene failed", *m_active);
}

template <class Call>
void Scenes::ForEachRunning(std::string_view what, Call call) {
    const std::size_t count = m_running.size();  // one that is enabled now gets its first call the next time
    for (std::size_t i = 0; i < count; ++i) {
        const std::shared_ptr<Component> component = m_running[i];
        if (!component) continue;
        try {
            call(*component);
        } catch (...) {
            ReportFailure(std::current_exception(), what);
        }
    }
}

void Scenes::RunUpdate() {
    ForEachRunning("OnFirstFrame failed", [](Component& component) {
        if (!std::exchange(component.m_hadFirstFrame, true)) component.OnFirstFrame();
    });
    ForEachRunning("OnUpdate failed", [](Component& component) {
        if (!component.m_hadFirstFrame) return;
        component.OnUpdate();
        if (!component.m_routines.empty()) component.StepRoutines(RoutineStep::Update);
    });
}

void Scenes::RunLateUpdate() {
    ForEachRunning("OnLateUpdate failed", [](Component& component) {
        if (component.m_hadFirstFrame) component.OnLateUpdate();
    });
}

void Scenes::RunEndOfFrame() {
    ForEachRunning("A routine failed", [](Component& component) {
        if (!component.m_routines.empty()) component.StepRoutines(RoutineStep::EndOfFrame);
    });
    for (const auto& object : std::exchange(m_doomed, {})) object->DestroyNow();

    std::erase(m_running, nullptr);
    for (std::size_t i = 0; i < m_running.size(); ++i) m_running[i]->m_runningIndex = static_cast<int>(i);
}

void Scenes::SendPause(bool paused) {
    ForEachRunning("OnApplicationPause failed",
                   [paused](Component& component) { component.OnApplicationPause(paused); });
}

void Scenes::SendFocus(bool focused) {
    ForEachRunning("OnApplicationFocus failed",
                   [focused](Component& component) { component.OnApplicationFocus(focused); });
}

void Scenes::SendQuit() {
    ForEachRunning("OnApplicationQuit failed", [](Component& component) { component.OnApplicationQuit(); });
}

void Scenes::SendLowMemory() {
    ForEachRunning("OnLowMemory failed", [](Component& component) { component.OnLowMemory(); });
}

}  // namespace zarn
