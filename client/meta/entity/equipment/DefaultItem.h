#pragma once

namespace zarn {
class Container;
}

namespace zarn::entity {

/// On the tab of the equipment some item is selected: the first that is worn, or the one that was changed
/// last.
void UseDefaultItem(Container& scene);

}  // namespace zarn::entity
