#pragma once

namespace zarn {
class Container;
}

namespace zarn::pushes {

/// What the phone's notifications go by while the game is closed, and the permissions that they need.
void UsePushNotifications(Container& scene);

void UsePushPermissions(Container& scene);

}  // namespace zarn::pushes
