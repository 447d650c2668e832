#pragma once

namespace zarn {
class Container;
}

namespace zarn::friends {

/// What all lists of players stand on: other accounts, who of them is online, and the way to change a
/// relation.
void UsePeople(Container& scene);
/// The window with the player's friends, who asks to be one, who is ignored, and the search for others.
void UseFriends(Container& scene);

}  // namespace zarn::friends
