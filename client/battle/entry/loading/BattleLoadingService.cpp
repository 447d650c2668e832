#include "client/battle/entry/loading/BattleLoadingService.h"

#include "client/app/shell/SceneUtils.h"

namespace zarn::view {

Task<> IBattleLoadingService::LaunchBattleLoadingSceneAsync(ToBattleData toBattleData) {
    SceneUtils::LoadScene(ZarnScene::BattleLoading,
                          [data = std::make_shared<ToBattleData>(std::move(toBattleData))](Container& scene) {
                              scene.Bind<ToBattleData>().FromInstance(data);
                          });
    co_return;
}

Task<> IBattleLoadingService::LaunchBattleSceneAsync() {
    SceneUtils::LoadSceneUnlogged(ZarnScene::Battle);
    co_return;
}

}  // namespace zarn::view
