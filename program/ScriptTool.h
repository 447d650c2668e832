#pragma once
#include <string_view>

namespace zarn {

struct Platform;

/// Opens the script of a battle of content/missions for its author, who can also play it from there. Throws
/// for a name that there is not.
void OpenScriptTool(Platform& platform, std::string_view name);

}  // namespace zarn
