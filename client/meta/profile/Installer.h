#pragma once

namespace zarn {
class Container;
}
namespace zarn::frame {
struct UIMainContext;
}

namespace zarn::profile {

/// Who a player is: the player's own profile and those of others, and the ways to change one's name and
/// avatar.
void UseProfile(Container& scene, const frame::UIMainContext& context);

// The parts of the above.

/// Others' profiles, and in the old look the player's own.
void UseProfileWindow(Container& scene);
/// The player's own in the new look.
void UseProfileSection(Container& scene, const frame::UIMainContext& context);
void UseTopBarProfile(Container& scene);
void UseAvatars(Container& scene);
void UseChangeNameWindow(Container& scene);

}  // namespace zarn::profile
