#pragma once
#include <functional>
#include <vector>

#include "platform/scene/SceneObject.h"

namespace zarn {

/// The object below `root`, and the fewest steps from it, for which `matches` answers true; null for none.
inline SceneObject* FindNearest(const Transform& root, const std::function<bool(SceneObject&)>& matches) {
    std::vector<const Transform*> found{&root};
    for (std::size_t i = 0; i < found.size(); ++i) {
        for (int child = 0; child < found[i]->ChildCount(); ++child) {
            const Transform& place = found[i]->Child(child);
            if (matches(place.Object())) return &place.Object();
            found.push_back(&place);
        }
    }
    return nullptr;
}

/// The nearest such component on an object above; null for none.
template <class T>
T* FindAbove(const Transform& place) {
    for (const Transform* above = place.Parent(); above; above = above->Parent()) {
        if (T* component = above->Object().GetComponent<T>()) return component;
    }
    return nullptr;
}

/// The object of that name below `place`, or else below the nearest object above that has one; null for none.
inline SceneObject* FindAround(const Transform& place, std::string_view name) {
    const auto isNamed = [name](SceneObject& object) { return object.Name == name; };
    for (const Transform* around = &place; around; around = around->Parent()) {
        if (SceneObject* found = FindNearest(*around, isNamed)) return found;
    }
    return nullptr;
}

}  // namespace zarn
