#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// Binds the sources that the logon fills.
void UseDataSources(Container& services);
/// Binds what several scenes share and compute from those. Features add their own keepers here.
void UseProjectCommon(Container& services);
void UseLoadingScreenTips(Container& services);

}  // namespace zarn
