#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::rewards {

/// What every screen shows rewards with. `CommonRewardsPool` is where to begin.
void UseRewards(Container& scene);

}  // namespace zarn::rewards
