#include "client/battle/BattleViewsInstaller.h"

#include "client/battle/stage/ShownBattle.h"

namespace zarn::view {

void InstallBattleViews(Container& scene) { scene.Bind<BattleViews, ShownBattle>(); }

}  // namespace zarn::view
