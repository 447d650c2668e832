#pragma once
#include "platform/reactive/Event.h"

namespace zarn {

class Scene;

namespace SceneUtils {

/// The active scene is about to give way to another; everything in it still works.
inline Event<Scene&> OnScenePreUnloaded;

}  // namespace SceneUtils

}  // namespace zarn
