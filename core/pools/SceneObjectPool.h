#pragma once
#include <vector>

#include "platform/scene/SceneObject.h"

namespace zarn {

/// A component that is told when its object is taken from a pool and when it goes back.
class IReusable {
 public:
    virtual ~IReusable() = default;
    virtual void Create() = 0;
    virtual void Destroy() = 0;
};

/// What is wanted of the pool of one template.
struct SceneObjectPool {
    Live<const SceneObject> Template;
    int MaxInstanceCount = 0;  // in use at the same time; below 1 there is no limit
    int MaxPoolSize = 0;       // idle ones that are kept; 0 is no limit
    int PreloadCount = 0;      // made at the start, on a device of full quality
};

/// Stands on the template that a SceneObjectPoolController is initiated with.
class SceneObjectPoolControllerSettings final : public Component {
 public:
    std::vector<SceneObjectPool> Pools;
};

}  // namespace zarn
