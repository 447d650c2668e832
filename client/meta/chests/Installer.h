#pragma once

namespace zarn {
class Container;
}

namespace zarn::chests {

/// Opens the chests that come through the queue.
void UseChestOpen(Container& scene);

}  // namespace zarn::chests
