/*
 * Raises the failures that the container templates detect, so that an inline check there needs
 * only a call.
 */
#include "platform/values/Containers.h"

namespace zarn::detail {

void ThrowChangedWhileWalked() { throw InvalidOperationException("The list changed while it was walked"); }

void ThrowKeyNotFound() { throw KeyNotFoundException("The key is not in the map"); }

void ThrowRepeatedKey() { throw ArgumentException("The key is in the map already"); }

}  // namespace zarn::detail
