#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// Binds the resource manager, which is then also found in the client's context.
void InstallResources(Container& services);

}  // namespace zarn
