#pragma once
#include "platform/values/Exception.h"

namespace zarn::server {

/// A fault in the content. Its message says the file, the place in it and what was expected there.
EXCEPTION(ContentException, Exception);

}  // namespace zarn::server
