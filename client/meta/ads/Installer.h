#pragma once

namespace zarn {
class Container;
}

namespace zarn::ads {

/// Advertisements that a player watches for a reward.
void UseAds(Container& scene);

}  // namespace zarn::ads
