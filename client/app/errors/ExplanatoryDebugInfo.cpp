/*
 * Describes an exception in a long form with its message and a short form with the class name
 * alone, and appends such a description to a text on a new line, unless it is null or empty.
 */
#include "client/app/errors/ExplanatoryDebugInfo.h"

namespace zarn {

ExplanatoryDebugInfo ExplanatoryDebugInfo::Exception(Style style, const Thrown& exception) {
    const std::string fullName = exception.ClassName();
    // The view may point into fullName, which therefore has to stay alive until both texts are
    // formatted.
    const std::string_view name = Named::ShortNameOf(fullName);
    return {style, fmt::format("{}: {}", name, exception.ShortMessage()), fmt::format("Exception: {}", name)};
}

std::string FormatDebugInfo(const std::string& text, const ExplanatoryDebugInfo* debugInfo) {
    return debugInfo && !debugInfo->ToString().empty() ? text + "\n" + debugInfo->ToString() : text;
}

}  // namespace zarn
