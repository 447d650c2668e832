/*
 * Turns scene values into scene names and hands them to SceneContainers for loading and to Scenes
 * for finding, activating and unloading. Each function goes through GetSceneName, so a value
 * without a scene throws in all of them.
 */
#include "client/app/shell/SceneUtils.h"

#include "core/tasks/SafeInvoke.h"
#include "platform/scene/SceneContainers.h"

namespace zarn {

std::string SceneUtils::GetSceneName(ZarnScene scene) {
    switch (scene) {
        case ZarnScene::None:
            return "";
        case ZarnScene::Logon:
        case ZarnScene::Main:
        case ZarnScene::BattleLoading:
        case ZarnScene::Battle:
        case ZarnScene::BattleLogout:
        case ZarnScene::SlideShow:
            return EnumText(scene) + "Scene";
        // Relogon is a value without a scene of its own, so it leaves the switch and ends in the
        // exception, as a number outside the enum does.
        case ZarnScene::Relogon:
            break;
    }
    throw ArgumentException(fmt::format("scene={}", scene));
}

void SceneUtils::LoadScene(ZarnScene scene, ExtraBindings extraBindings) {
    HVLogger::InfoFmt("Switch to {} scene", scene);
    // Raised before the load is requested, while the old scene is still the active one.
    HVSafeInvoke([] { OnScenePreUnloaded.Raise(Scenes::Current().Active()); });
    SceneContainers::Current().Load(GetSceneName(scene), std::move(extraBindings));
}

void SceneUtils::LoadSceneUnlogged(ZarnScene scene) { SceneContainers::Current().Load(GetSceneName(scene)); }

Task<> SceneUtils::LoadSceneAdditiveAsyncWithoutActivation(ZarnScene scene, ExtraBindings extraBindings) {
    HVLogger::InfoFmt("Additive load {} scene", scene);
    co_await SceneContainers::Current().LoadBeside(GetSceneName(scene), std::move(extraBindings));
}

Task<> SceneUtils::LoadSceneAdditiveAsync(ZarnScene scene, ExtraBindings extraBindings) {
    // Activation has to wait for the load, since it looks the scene up by name.
    co_await LoadSceneAdditiveAsyncWithoutActivation(scene, std::move(extraBindings));
    ActivateScene(scene);
}

void SceneUtils::ActivateScene(ZarnScene scene) { Scenes::Current().Activate(GetSceneName(scene)); }

Task<> SceneUtils::UnloadSceneAsync(ZarnScene scene) {
    HVLogger::InfoFmt("Unload {} scene", scene);
    co_await Scenes::Current().Unload(GetSceneName(scene));
}

bool SceneUtils::IsSceneLoaded(ZarnScene scene) {
    // Loaded does not mean active: a scene loaded beside others is found here before it is
    // activated.
    return Scenes::Current().Find(GetSceneName(scene)) != nullptr;
}

bool SceneUtils::IsActiveScene(ZarnScene scene) {
    return Scenes::Current().Active().Name == GetSceneName(scene);
}

}  // namespace zarn
