/*
 * Builds the debug line for an exception, in a full and a short form, and joins such a line to a
 * dialog's text.
 */
#include "client/gui/errors/ExplanatoryDebugInfo.h"

#include "client/texts/Localization.h"

namespace zarn {

ExplanatoryDebugInfo ExplanatoryDebugInfo::Exception(Style style, const Thrown& exception) {
    const std::string fullName = exception.ClassName();
    const std::string_view name = Named::ShortNameOf(fullName);
    return {style, fmt::format("{}: {}", name, exception.ShortMessage()), fmt::format("Exception: {}", name)};
}

std::string FormatDebugInfo(const TextOrId& textOrId, const ExplanatoryDebugInfo* debugInfo) {
    // An Id takes precedence over the Ready text, which is used just without one.
    const std::string text = textOrId.Id ? Localized(*textOrId.Id) : textOrId.Ready.Str();
    return debugInfo && !debugInfo->ToString().empty() ? text + "\n" + debugInfo->ToString() : text;
}

}  // namespace zarn
