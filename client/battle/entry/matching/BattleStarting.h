#pragma once

namespace zarn {
class Container;
}

namespace zarn::view {

namespace BattleStartingInstaller {

/// Binds the reactor, the matching and the starter of replays into the main scene.
void UseBattleStarting(Container& container);

}  // namespace BattleStartingInstaller

}  // namespace zarn::view
