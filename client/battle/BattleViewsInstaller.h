#pragma once

namespace zarn {
class Container;
}

namespace zarn::view {

/// Binds what shows a battle into the battle scene: a BattleViews, and the services that it stands on. The
/// scene's objects exist by then, and its windows are bound.
void InstallBattleViews(Container& scene);

}  // namespace zarn::view
