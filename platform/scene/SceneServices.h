#pragma once
#include <functional>
#include <memory>
#include <string>

#include "platform/injection/Container.h"
#include "platform/scene/Scenes.h"

// Where services come from that are components: `container.Bind<Clouds>().FromMethod(CopyOf<Clouds>(template,
// &parent))`.

namespace zarn {

template <class T>
using ServiceMaker = std::function<std::shared_ptr<T>(Container&)>;

/// The component as it is held by containers. It may be destroyed with its object while they hold it.
template <std::derived_from<Component> T>
std::shared_ptr<T> Shared(T& component) {
    return std::static_pointer_cast<T>(component.shared_from_this());
}

/// Copies a template with its services and gives the component of the copy.
template <std::derived_from<Component> T>
T& CopyWithServices(Container& container, const SceneObject& original, Transform* parent = nullptr) {
    SceneObject& copy = SceneObject::Copy(original, {.Parent = parent, .Services = &container});
    if (T* component = copy.GetComponentInChildren<T>(Inactive::Include)) return *component;
    copy.DestroyNow();
    throw InvalidOperationException("The template '" + original.Name + "' has no such component");
}

/// A copy of a template, made when the service is first needed.
template <std::derived_from<Component> T>
ServiceMaker<T> CopyOf(const SceneObject& original, Transform* parent = nullptr) {
    return [original = Live<const SceneObject>(&original), parent](Container& container) {
        return Shared(CopyWithServices<T>(container, *original, parent));
    };
}

}  // namespace zarn
