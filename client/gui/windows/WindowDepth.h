#pragma once
#include "platform/values/Enum.h"

namespace zarn {

/// A higher window lies above a lower one.
ENUM(GUIManagedWindowDepth, Background = 5000, CommonWindow = 5100, ImportantWindow = 5300,
     ImportantNotification = 5500, NetworkOrError = 5700, GoToRelogin = 5701, Tutorial = 5800,
     SystemClose = 6000)

}  // namespace zarn
