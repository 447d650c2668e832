#pragma once

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What can be done with the selected item: it is put on or taken off, sold and upgraded.
void UseItemButtons(Container& scene);

}  // namespace zarn::entity
