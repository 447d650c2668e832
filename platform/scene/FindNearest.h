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

/// A component with parts that become scene objects when somebody looks for them by name.
class PartsOnDemand {
 public:
    /// Null when there is none of that name.
    virtual SceneObject* FindPart(std::string_view name) = 0;

 protected:
    ~PartsOnDemand() = default;
};

/// The nearest object of that name below `root`; null for none.
inline SceneObject* FindNamed(const Transform& root, std::string_view name) {
    SceneObject* found = FindNearest(root, [name](SceneObject& object) { return object.Name == name; });
    const auto hasPart = [&](SceneObject& object) {
        auto* const parts = object.GetComponent<PartsOnDemand>();
        return parts && (found = parts->FindPart(name));
    };
    if (!found && !hasPart(root.Object())) FindNearest(root, hasPart);
    return found;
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
    for (const Transform* around = &place; around; around = around->Parent()) {
        if (SceneObject* found = FindNamed(*around, name)) return found;
    }
    return nullptr;
}

}  // namespace zarn
