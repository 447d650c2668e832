#include "client/battle/BattleViewsInstaller.h"

#include "client/battle/logic/BattleViews.h"

namespace zarn::view {

void InstallBattleViews(Container& scene) { scene.Bind<BattleViews>(); }

}  // namespace zarn::view
