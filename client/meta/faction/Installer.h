#pragma once

namespace zarn {
class Container;
}

namespace zarn::faction {

/// Lets the player change the army with the switch of the top bar.
void UseFactionSelector(Container& scene);
/// Opens for a chest that the queue brings.
void UseDarkFactionWindow(Container& scene);

}  // namespace zarn::faction
