#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::talents {

/// The window of a cell of the tree, in which it is researched.
void UseTalentWindow(Container& scene);

}  // namespace zarn::talents
