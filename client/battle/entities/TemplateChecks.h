#pragma once
#include "core/scene/ComponentLookup.h"

namespace zarn::view {

/// A component that the template of a view should have. What is wrong with it goes into the log, behind the
/// kind of template, with what `about` says of the thing that is shown.
template <class T>
T* CheckedPartOf(SceneObject& view, GetterComponentOption option, std::string_view kind,
                 const std::invocable auto& about) {
    const auto [component, error] = EngineUtils::GetComponentOnce<T>(view, option);
    if (!error.empty()) {
        HVLogger::Error(fmt::format("{}::{} ({}, sceneObjectName='{}')", kind, error, about(), view.Name),
                        fmt::format("{}::Error while getting component", kind));
    }
    return component;
}

}  // namespace zarn::view
