#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::talents {

/// Fills the tree, leads from its cells to their window, and shows what has been researched there.
void UseTalentsTree(Container& scene);

}  // namespace zarn::talents
