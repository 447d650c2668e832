#pragma once

namespace zarn {
class Container;
}

namespace zarn::faction {

/// Lets the player change the army with the switch of the top bar.
void UseFactionSelector(Container& scene);

}  // namespace zarn::faction
