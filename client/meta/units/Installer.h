#pragma once

namespace zarn {
class Container;
}

namespace zarn::units {

/// What comes into the player's army, and the window that introduces it.
void UseEntityOpen(Container& scene);

}  // namespace zarn::units
