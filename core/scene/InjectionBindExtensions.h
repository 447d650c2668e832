#pragma once
#include <functional>

#include "platform/scene/SceneServices.h"

// Services that are components of a template's copy. They are bound as one class and may stand on the
// template as another that derives from it.

namespace zarn {

/// The copy is made when the service is first needed; `onMade` gets it then.
template <class T, std::derived_from<Component> TTemplateType = T>
void BindFromNewTemplateAsSingle(Container& container, const SceneObject& original, Transform& parent,
                                 std::function<void(TTemplateType&)> onMade = nullptr) {
    const auto make = [copy = CopyOf<TTemplateType>(original, &parent), onMade](Container& services) {
        const std::shared_ptr<TTemplateType> made = copy(services);
        if (onMade) onMade(*made);
        return made;
    };
    container.Bind<T, TTemplateType>().FromMethod(make);
}

/// The copy is made now; `onMade` gets it when it is bound.
template <class T, std::derived_from<Component> TTemplateType = T>
TTemplateType& BindInstantiateTemplateAsSingle(Container& container, const SceneObject& original,
                                               Transform& parent,
                                               const std::function<void(TTemplateType&)>& onMade = nullptr) {
    TTemplateType& made = CopyWithServices<TTemplateType>(container, original, &parent);
    container.Bind<T, TTemplateType>().FromInstance(Shared(made));
    if (onMade) onMade(made);
    return made;
}
/// The copy is made now, and bound as its class and each of its interfaces.
template <std::derived_from<Component> T>
T& BindInterfacesAndSelfToInstantiateTemplateAsSingle(Container& container, const SceneObject& original,
                                                      Transform& parent,
                                                      const std::function<void(T&)>& onMade = nullptr) {
    T& made = CopyWithServices<T>(container, original, &parent);
    container.BindInterfacesAndSelfTo<T>().FromInstance(Shared(made));
    if (onMade) onMade(made);
    return made;
}

}  // namespace zarn
