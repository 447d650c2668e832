/*
 * Passes routines to the one starter of the scene: starting without a starter throws, while
 * stopping without one, or with an empty handle, does nothing.
 */
#include "core/scene/Singletons.h"

#include "platform/values/Exception.h"

namespace zarn {

RoutineHandle TimedRoutineStarterSingleton::Start(Routine routine) {
    if (!Instance()) throw NullReferenceException("The scene has nothing that runs routines");
    return Instance()->StartRoutine(std::move(routine));
}

void TimedRoutineStarterSingleton::Stop(const RoutineHandle& handle) {
    if (handle && Instance()) Instance()->StopRoutine(handle);
}

}  // namespace zarn
