#include "core/scene/ComponentLookup.h"

namespace zarn {

void EngineUtils::detail::LogLookupError(const SceneObject& object, std::string_view prefix,
                                         std::string_view error) {
    if (error.empty()) return;
    HVLogger::Error(fmt::format("{}::{} (sceneObjectName='{}')", prefix, error, object.Name),
                    fmt::format("{}::Error while getting component", prefix));
}

}  // namespace zarn
