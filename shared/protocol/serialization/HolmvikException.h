#pragma once
#include "platform/values/Exception.h"

namespace zarn {

/// What the shared code raises, on the client as on the servers.
EXCEPTION(HolmvikException, Exception);
/// The one failure of the wire format: damaged data, or something that cannot be written.
EXCEPTION(HolmvikRunTimeException, Exception);

}  // namespace zarn
