/*
 * Turns the error text of a component look-up into a log entry that also names the object.
 */
#include "core/scene/ComponentLookup.h"

namespace zarn {

void EngineUtils::detail::LogLookupError(const SceneObject& object, std::string_view prefix,
                                         std::string_view error) {
    if (error.empty()) return;
    // How many there are stands behind the rest, in brackets.
    const std::size_t bracket = error.rfind(" (");
    // "Multiple components A (3)" gives "count=3, ", as stoi stops at the closing bracket. Without
    // a bracket the whole text is kept.
    const std::string count =
        bracket == error.npos ? ""
                              : fmt::format("count={}, ", std::stoi(std::string(error.substr(bracket + 2))));
    HVLogger::Error(
        fmt::format("{}::{} ({}sceneObjectName='{}')", prefix, error.substr(0, bracket), count, object.Name),
        fmt::format("{}::Error while getting component", prefix));
}

}  // namespace zarn
