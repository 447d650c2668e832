#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// Binds the services that live as long as the client. Those that watch over it come first.
void InstallProject(Container& services);

}  // namespace zarn
