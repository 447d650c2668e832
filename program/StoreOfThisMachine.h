#pragma once
#include <filesystem>

#include "platform/reactive/Subscription.h"

namespace zarn {

struct Platform;

/// The simulated phone sells whatever the content sells for money, and takes none. It comes before the
/// client's services start. Until the subscription ends, what is paid and not yet delivered is kept in the
/// folder.
[[nodiscard]] Subscription OpenStoreOfThisMachine(Platform& platform,
                                                  const std::filesystem::path& dataFolder);

}  // namespace zarn
