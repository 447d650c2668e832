#include "platform/values/Containers.h"

#include <fmt/format.h>

namespace zarn::detail {

void ThrowIndexOutOfRange(int index, int count) {
    throw IndexOutOfRangeException(fmt::format("The index {} is outside a container of {}", index, count));
}

void ThrowKeyNotFound() { throw KeyNotFoundException("The key is not in the map"); }

void ThrowRepeatedKey() { throw ArgumentException("The key is in the map already"); }

}  // namespace zarn::detail
