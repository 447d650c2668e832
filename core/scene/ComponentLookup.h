#pragma once
#include <string>
#include <string_view>

#include "core/logging/HVLogger.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

/// What happens when an object has no component of the class that is looked up.
enum class GetterComponentOption {
    NotNecessarily,            // there is none, and that is fine
    Required,                  // one is added
    RequiredButWithoutAdding,  // that is an error
    StrictlyRequired           // one is added, and that is an error
};

template <class T>
struct GetterComponentOnceResult {
    T* Component = nullptr;
    std::string Error;
};

/// Look-ups of components that an object should have once. Further ones are removed, which is an error too.
namespace EngineUtils {

namespace detail {

template <class T>
GetterComponentOnceResult<T> FindOnce(SceneObject& object) {
    T* first = nullptr;
    int count = 0;
    object.ForEachComponent<T>([&](Component&, T& component) {
        if (count++ == 0) first = &component;
    });
    if (count == 1) return {first, {}};

    const std::string_view name = Named::ShortNameOf<T>();
    if (count == 0) return {nullptr, fmt::format("Component {} is not found", name)};
    for (T* extra : object.GetComponents<T>()) {
        if (extra != first) object.RemoveComponent(dynamic_cast<Component&>(*extra));
    }
    return {first, fmt::format("Multiple components {} ({})", name, count)};
}

/// Does nothing without an error.
void LogLookupError(const SceneObject& object, std::string_view prefix, std::string_view error);

}  // namespace detail

/// The component, and what is wrong with it.
template <std::derived_from<Component> T>
GetterComponentOnceResult<T> GetComponentOnce(SceneObject& object, GetterComponentOption option) {
    GetterComponentOnceResult<T> result = detail::FindOnce<T>(object);
    if (result.Component) return result;
    using enum GetterComponentOption;
    if (option == Required || option == StrictlyRequired) result.Component = &object.AddComponent<T>();
    if (option == Required || option == NotNecessarily) result.Error.clear();
    return result;
}

/// The component; what is wrong with it goes into the log, behind the prefix.
template <std::derived_from<Component> T>
T* CheckedGetComponentOnce(SceneObject& object, GetterComponentOption option,
                           std::string_view prefixError = "SceneObject") {
    const GetterComponentOnceResult<T> result = GetComponentOnce<T>(object, option);
    detail::LogLookupError(object, prefixError, result.Error);
    return result.Component;
}

/// One that must be there, also by an interface: it is never added.
template <class T>
T* CheckedGetComponentOnceRequired(SceneObject& object, std::string_view prefixError) {
    const GetterComponentOnceResult<T> result = detail::FindOnce<T>(object);
    detail::LogLookupError(object, prefixError, result.Error);
    return result.Component;
}

}  // namespace EngineUtils
}  // namespace zarn
