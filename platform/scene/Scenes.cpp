#include "platform/scene/Scenes.h"

#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {

Scene::~Scene() { DestroyObjects(); }

void Scene::DestroyObjects() {
    while (!m_roots.empty()) m_roots.back()->DestroyNow();
}

Scenes::Scenes() : m_survivors(std::make_unique<Scene>("Survivors")) {
    m_active = m_loaded.emplace_back(std::make_unique<Scene>("")).get();
    FrameLoop& loop = FrameLoop::Current();
    m_callbacks += loop.Add(FramePoint::Update, FrameOrder::Scene, [this] { RunUpdate(); });
    m_callbacks += loop.Add(FramePoint::LateUpdate, FrameOrder::Scene, [this] { RunLateUpdate(); });
    m_callbacks += loop.Add(FramePoint::EndOfFrame, FrameOrder::Last, [this] { RunEndOfFrame(); });
}

Scenes::~Scenes() {
    m_doomed.clear();
    // All scenes stay until the last object has ended: its callbacks may look around.
    for (const auto& scene : m_loaded) scene->DestroyObjects();
    m_loaded.clear();
    m_survivors.reset();
}

void Scenes::Register(std::string name, Maker make) { m_makers[std::move(name)] = std::move(make); }

const Scenes::Maker& Scenes::FindMaker(const std::string& name) const {
    const auto found = m_makers.find(name);
    if (found == m_makers.end()) throw ArgumentException("There is no scene '" + name + "'");
    return found->second;
}

Scene* Scenes::Find(const std::string& name) const {
    const auto found = std::ranges::find(m_loaded, name, &Scene::Name);
    return found == m_loaded.end() ? nullptr : found->get();
}

void Scenes::Load(const std::string& name) {
    FindMaker(name);
    m_requests.push_back([this, name] {
        for (std::size_t i = m_loaded.size(); i-- > 0;) Clear(*m_loaded[i]);
        const std::vector<std::unique_ptr<Scene>> old = std::exchange(m_loaded, {});
        Make(name, true);
    });
}

Task<> Scenes::LoadBeside(std::string name) {
    FindMaker(name);
    const auto end = std::make_shared<TaskCompletionSource<>>();
    m_requests.push_back([this, name, end] {
        Make(name, false);
        end->TrySetResult();
    });
    co_await end->Task();
}

Task<> Scenes::Unload(std::string name) {
    if (!Find(name)) throw ArgumentException("The scene '" + name + "' is not loaded");
    const auto end = std::make_shared<TaskCompletionSource<>>();
    m_requests.push_back([this, name, end] {
        Scene* scene = Find(name);
        if (scene == m_active) {
            end->TrySetException(InvalidOperationException("The active scene cannot end alone"));
            return;
        }
        if (scene) {
            Clear(*scene);
            std::erase_if(m_loaded, [scene](const auto& loaded) { return loaded.get() == scene; });
        }
        end->TrySetResult();
    });
    co_await end->Task();
}

void Scenes::Activate(const std::string& name) {
    Scene* scene = Find(name);
    if (!scene) throw ArgumentException("The scene '" + name + "' is not loaded");
    SetActive(*scene);
}

void Scenes::SetActive(Scene& scene) {
    if (m_active == &scene) return;
    const std::string old = std::exchange(m_active, &scene)->Name;
    ActiveChanged.RaiseGuarded("A handler of the active scene failed", old, scene);
}

void Scenes::Make(const std::string& name, bool becomesActive) {
    Scene& scene = *m_loaded.emplace_back(std::make_unique<Scene>(name));
    scene.m_sleeps = true;
    if (becomesActive) SetActive(scene);
    Scene* const active = std::exchange(m_active, &scene);  // new objects without a parent belong to this one
    Guarded("The objects of a scene are not complete", [&] { FindMaker(name)(scene); });
    Preparing.RaiseGuarded("A handler of a new scene failed", scene);
    m_active = active;

    scene.m_sleeps = false;
    for (const auto& root : std::vector(scene.m_roots)) root->UpdateActive();
    SceneLoaded.RaiseGuarded("A handler of a loaded scene failed", scene);
}

void Scenes::Clear(Scene& scene) {
    Unloading.RaiseGuarded("A handler of an ending scene failed", scene);
    scene.DestroyObjects();
    Unloaded.RaiseGuarded("A handler of an unloaded scene failed", scene);
}

void Scenes::AddRunning(Component& component) {
    component.m_runningIndex = static_cast<int>(m_running.size());
    m_running.push_back(component.shared_from_this());
    m_needs.push_back(kMessages | kUpdate | kLateUpdate);
    SetNeed(component, kFirstFrame, !component.m_hadFirstFrame);
    SetNeed(component, kRoutines, !component.m_routines.empty());
}

void Scenes::RemoveRunning(Component& component) {
    const int index = std::exchange(component.m_runningIndex, -1);
    m_needs[index] = kNothing;
    m_running[index] = nullptr;
}

void Scenes::SetNeed(const Component& component, Needs need, bool isThere) {
    if (!component.IsActiveAndEnabled()) return;
    std::uint8_t& needs = m_needs[component.m_runningIndex];
    needs = isThere ? needs | need : needs & ~need;
}

void Scenes::ForEachRunning(int needs, std::string_view what, auto call) {
    // Most of the time goes by in waiting for memory, so the coming ones are asked for early.
    constexpr std::size_t kAhead = 24;
    const std::size_t count = m_running.size();  // one that is enabled now gets its first call the next time
    for (std::size_t i = 0; i < count; ++i) {
        if (i + kAhead < count && m_needs[i + kAhead] & needs)
            __builtin_prefetch(m_running[i + kAhead].get());
        if (!(m_needs[i] & needs)) continue;
        const std::shared_ptr<Component> component = m_running[i];
        Guarded(what, [&] { call(*component); });
    }
}

void Scenes::RunUpdate() {
    for (const auto& request : std::exchange(m_requests, {})) Guarded("A scene failed to load", request);
    ForEachRunning(kFirstFrame, "OnFirstFrame failed", [this](Component& component) {
        SetNeed(component, kFirstFrame, false);
        if (!std::exchange(component.m_hadFirstFrame, true)) component.OnFirstFrame();
    });
    ForEachRunning(kUpdate | kRoutines, "OnUpdate failed", [this](Component& component) {
        if (!component.m_hadFirstFrame) return;
        component.OnUpdate();
        StepRoutines(component, RoutineStep::Update);
    });
}

void Scenes::RunLateUpdate() {
    ForEachRunning(kLateUpdate, "OnLateUpdate failed", [](Component& component) {
        if (component.m_hadFirstFrame) component.OnLateUpdate();
    });
}

void Scenes::RunEndOfFrame() {
    ForEachRunning(kRoutines, "A routine failed",
                   [this](Component& component) { StepRoutines(component, RoutineStep::EndOfFrame); });
    for (const auto& object : std::exchange(m_doomed, {})) object->DestroyNow();
    CloseGaps();
}

void Scenes::StepRoutines(Component& component, RoutineStep step) {
    if (!component.m_routines.empty()) component.StepRoutines(step);
    SetNeed(component, kRoutines, !component.m_routines.empty());
}

void Scenes::CloseGaps() {
    // Every component has to be told its new place, so a few gaps are borne.
    constexpr int kPlacesForOneGap = 8;
    if (std::ranges::count(m_needs, kNothing) * kPlacesForOneGap < std::ssize(m_needs)) return;
    std::erase(m_running, nullptr);
    std::erase(m_needs, kNothing);
    for (int index = 0; const auto& component : m_running) component->m_runningIndex = index++;
}

void Scenes::SendPause(bool paused) {
    ForEachRunning(kMessages, "OnApplicationPause failed",
                   [paused](Component& component) { component.OnApplicationPause(paused); });
}

void Scenes::SendFocus(bool focused) {
    ForEachRunning(kMessages, "OnApplicationFocus failed",
                   [focused](Component& component) { component.OnApplicationFocus(focused); });
}

void Scenes::SendQuit() {
    ForEachRunning(kMessages, "OnApplicationQuit failed",
                   [](Component& component) { component.OnApplicationQuit(); });
}

void Scenes::SendLowMemory() {
    ForEachRunning(kMessages, "OnLowMemory failed", [](Component& component) { component.OnLowMemory(); });
}

}  // namespace zarn
