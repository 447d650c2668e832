#pragma once
#include "client/meta/ads/AdsRepository.h"

namespace zarn {
class Container;
}

namespace zarn::pass {

/// Calls the function now, and whenever what can be watched of that kind has changed.
Subscription FollowAdverts(const std::shared_ptr<ads::AdsRepository>& adverts, AdsType type,
                           std::function<void()> update);

/// The buttons that bring points for an advertisement, in the section and on the main screen.
void UsePassAdverts(Container& scene);

}  // namespace zarn::pass
