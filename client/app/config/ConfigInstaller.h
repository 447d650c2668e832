#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// Loads and binds the configuration, the preferences and the context, which everything else reads. They end
/// with the container.
void InstallConfiguration(Container& services);

/// Binds the feature toggles, the remote parameters and the settings of the device.
void InstallSettings(Container& services);

}  // namespace zarn
