#pragma once
#include "platform/scene/Transform.h"

namespace zarn {

/// Where an object goes that is taken from a pool. Without anything said it goes to the root of the scene
/// with its own local values.
struct InstantiateLocation {
    Transform* Parent = nullptr;
    Vector3 Position{0};
    Quaternion Rotation = kNoRotation;
    /// Whether position and rotation are those in the world, or local ones below the parent.
    bool WorldPositionStays = false;
    bool IsNeedSetLocation = false;

    InstantiateLocation() = default;
    InstantiateLocation(Transform* parent, Vector3 position, Quaternion rotation = kNoRotation,
                        bool worldPositionStays = true)
        : Parent(parent),
          Position(position),
          Rotation(rotation),
          WorldPositionStays(worldPositionStays),
          IsNeedSetLocation(true) {}
    explicit InstantiateLocation(Transform* parent, bool worldPositionStays = true)
        : InstantiateLocation(parent, Vector3(0), kNoRotation, worldPositionStays) {}
    /// With the local values of another transform.
    InstantiateLocation(Transform* parent, const Transform& source)
        : InstantiateLocation(parent, source.LocalPosition(), source.LocalRotation()) {}

    /// Position and rotation are those in the world here.
    void ApplyTo(Transform& target) const {
        target.SetParent(Parent);
        target.SetPosition(Position);
        target.SetRotation(Rotation);
    }
};

}  // namespace zarn
