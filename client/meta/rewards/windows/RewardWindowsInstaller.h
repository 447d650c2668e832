#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::rewards {

/// The window and the hint that show what the player has got, and the rewards of the queue that go there.
void UseRewardWindows(Container& scene);

}  // namespace zarn::rewards
