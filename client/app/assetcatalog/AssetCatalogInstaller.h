#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// Binds the resources loader, the loader of remote catalogs and the resource dispatcher, which from then on
/// follows its remote parameter.
void InstallAssetCatalog(Container& services);

}  // namespace zarn
