#pragma once
#include <fmt/format.h>

#include <string>

#include "platform/scene/SceneObject.h"
#include "platform/values/Exception.h"
#include "platform/values/Named.h"

// Names for logs: "null" where there is no object, or one that was destroyed.

namespace zarn {

inline std::string ToEngineObjectNameNullable(const Live<SceneObject>& object) {
    return object ? object->Name : "null";
}
/// The name of the object that the component is on.
inline std::string ToEngineSceneObjectNameNullable(const Live<Component>& component) {
    return component ? component->Object().Name : "null";
}

/// The class of an object, without its namespace.
inline std::string ToTypeNameNullable(const Named* object) {
    return object ? std::string(object->ShortTypeName()) : "null";
}
inline std::string ToTypeFullNameNullable(const Named* object) {
    return object ? std::string(object->TypeName()) : "null";
}

/// The object as one of class T. None stays none; another class throws InvalidCastException, which names
/// both.
template <std::derived_from<Named> T>
T* Cast(Named* object) {
    T* const cast = dynamic_cast<T*>(object);
    if (object && !cast) {
        throw InvalidCastException(fmt::format("Invalid cast type (expectedClass={}, actualClass={})",
                                               Named::ShortNameOf<T>(), object->ShortTypeName()));
    }
    return cast;
}

}  // namespace zarn
