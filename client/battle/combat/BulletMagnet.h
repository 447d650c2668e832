#pragma once

#include "platform/physics/Collider.h"

namespace zarn::view {

struct ExplosionPoint {
    Vector3 Position;
    Quaternion Rotation;
};

/// Where shots hit an entity.
class BulletMagnet final : public Component {
 public:
    static constexpr float MAX_MAGNET_RAY_DISTANCE = 100;

    Vector3 Center{0};  // on the entity
    float MagnetRadius = 0, MissZoneSize = 0;

    Vector3 Position() const { return GetTransform().TransformPoint(Center); }
    /// The entity's own; null where it has none.
    Collider* MagnetCollider() const { return Object().GetComponent<Collider>(); }

    /// An offset on the level, within the radius.
    Vector3 GetRandomMagnetPoint() const;
    Vector3 GetRandomMagnetWorldPoint() const { return Position() + GetRandomMagnetPoint(); }
    Vector3 GetRandomMissWorldPoint() const;
    /// Where a shot between the two first touches the entity; its target where it does not.
    ExplosionPoint GetExplosionPositionAndRotation(Vector3 originalPosition, Vector3 targetPosition) const;
    std::optional<RayHit> Raycast(Vector3 from, Vector3 towards, float distance) const;
};

}  // namespace zarn::view
