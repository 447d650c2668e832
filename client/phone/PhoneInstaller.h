#pragma once

namespace zarn {

class Container;

/// All of the below and the vibrator; after the settings, the data sources and the texts.
void InstallPhone(Container& services);

void UseBilling(Container& services);
void UsePersistentAds(Container& services);
void UseAnalytics(Container& services);
void UsePushNotifications(Container& services);

}  // namespace zarn
