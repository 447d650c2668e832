#pragma once
#include <string>
#include <string_view>

namespace zarn::StringUtils {

// Lengths and positions count UTF-16 units.

/// The text cut to the length, with "..." as its last three units; "." where there is no room for them.
std::string NormalizeStringLength(std::string_view str, int maxLength);

}  // namespace zarn::StringUtils
