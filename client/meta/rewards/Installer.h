#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::rewards {

/// What every screen shows rewards with. `CommonRewardsPool` is where to begin.
void UseRewards(Container& scene);
/// What a chest can hold, and what somebody has got.
void UseUniversalWindows(Container& scene);
/// The window and the hint that show what the player has got, and the rewards of the queue that go there.
void UseRewardWindows(Container& scene);

}  // namespace zarn::rewards
