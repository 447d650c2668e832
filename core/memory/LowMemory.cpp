/*
 * Carries the low memory signal of the application to the features. A handler forwards it to one
 * static event, and the controller, subscribed from Initialize to Dispose, asks its features to
 * free memory.
 */
#include "core/memory/LowMemory.h"

#include "core/tasks/SafeInvoke.h"
#include "platform/memory/Heap.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {

SharedEvent<>& PersistentLowMemoryHandler::LowMemoryEvent() {
    static SharedEvent<> event;
    return event;
}

void PersistentLowMemoryHandler::RaiseLowMemory() {
    HVSafeInvoke([] { LowMemoryEvent().Raise(); });
}

void PersistentLowMemoryHandler::Initialize() {
    Application::Current().LowMemory.Add(this, &PersistentLowMemoryHandler::RaiseLowMemory);
}

void PersistentLowMemoryHandler::Dispose() {
    Application::Current().LowMemory.Remove({this, &PersistentLowMemoryHandler::RaiseLowMemory});
}

void MemoryAnalyzeController::Initialize() {
    // Subscribed before the early return: a device with little memory skips the preparation but
    // still has to free memory.
    m_lowMemory = PersistentLowMemoryHandler::LowMemoryEvent().Subscribe([this] { OnLowMemory(); });
    if (m_memoryAnalyzeRepository->IsLowMemory) return;
    for (const auto& prepareable : m_prepareables) prepareable->Prepare();
}

// The unloading is posted before the features are called, so it stays scheduled even if one of
// them throws and ends the loops.
void MemoryAnalyzeController::OnLowMemory() {
    HVLogger::Info("Started freeing up memory...");
    // In the next frame, when the features have let go of theirs.
    FrameLoop::Current().Post([] {
        BuiltInResources::Current().UnloadUnused();
        Heap::Trim();
    });
    for (const auto& cleanable : m_preCleanables) cleanable->PreFreeMemory();
    for (const auto& cleanable : m_cleanables) cleanable->FreeMemory();
    HVLogger::Info("Done freeing up memory.");
}

}  // namespace zarn
