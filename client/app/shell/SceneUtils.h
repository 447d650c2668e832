#pragma once
#include "client/app/config/ZarnScene.h"
#include "platform/reactive/Event.h"
#include "platform/tasks/Task.h"

namespace zarn {

class Container;
class Scene;

/// Every change of the scene goes through here. The new scene comes early in the next frame.
namespace SceneUtils {

/// Binds what the new scene is handed, before its own services.
using ExtraBindings = std::function<void(Container&)>;

/// The active scene is about to give way to another; everything in it still works.
inline Event<Scene&> OnScenePreUnloaded;

/// "LogonScene". Throws ArgumentException for a value that is no scene.
std::string GetSceneName(ZarnScene scene);

/// Replaces all loaded scenes.
void LoadScene(ZarnScene scene, ExtraBindings extraBindings = nullptr);
/// Replaces all loaded scenes without a line in the log and without OnScenePreUnloaded.
void LoadSceneUnlogged(ZarnScene scene);

// Scenes beside those that are loaded.

Task<> LoadSceneAdditiveAsyncWithoutActivation(ZarnScene scene, ExtraBindings extraBindings = nullptr);
Task<> LoadSceneAdditiveAsync(ZarnScene scene, ExtraBindings extraBindings = nullptr);
void ActivateScene(ZarnScene scene);
Task<> UnloadSceneAsync(ZarnScene scene);

bool IsSceneLoaded(ZarnScene scene);
inline bool IsSceneOpened(ZarnScene scene) { return IsSceneLoaded(scene); }
bool IsActiveScene(ZarnScene scene);

}  // namespace SceneUtils

}  // namespace zarn
