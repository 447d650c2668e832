#pragma once

namespace zarn {
class Container;
}

namespace zarn::friends {

/// What all lists of players stand on: other accounts, who of them is online, and the way to change a
/// relation.
void UsePeople(Container& scene);

}  // namespace zarn::friends
