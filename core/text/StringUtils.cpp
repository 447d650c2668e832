#include "core/text/StringUtils.h"

#include "platform/values/Utf16.h"

namespace zarn::StringUtils {

std::string NormalizeStringLength(std::string_view str, int maxLength) {
    if (maxLength < 1) return "";
    // A text has at least as many bytes as units.
    if (str.size() <= static_cast<std::size_t>(maxLength) || Utf16Length(str) <= maxLength) {
        return std::string(str);
    }
    return maxLength > 3 ? Utf16Substring(str, 0, maxLength - 3) + "..." : ".";
}

}  // namespace zarn::StringUtils
