#include "client/battle/combat/BulletMagnet.h"

#include "client/battle/map/BattleMap3DUtils.h"
#include "platform/math/Random.h"

namespace zarn::view {

Vector3 BulletMagnet::GetRandomMagnetPoint() const {
    const float distance = std::sqrt(Random::Range(0.0f, 1.0f)) * MagnetRadius;
    return BattleMap3DUtils::Orientate(Random::Range(0.0f, 360.0f)) * kRight * distance;
}

Vector3 BulletMagnet::GetRandomMissWorldPoint() const {
    if (const Collider* const collider = MagnetCollider())
        return BattleMap3DUtils::GetPointOutsideCollider(*collider, MissZoneSize);
    HVLogger::Error("BulletMagnet::GetRandomMissWorldPoint, magnet collider can not be null here");
    return GetTransform().Position();
}

std::optional<RayHit> BulletMagnet::Raycast(Vector3 from, Vector3 towards, float distance) const {
    const Collider* const collider = MagnetCollider();
    const Vector3 direction = BattleMap3DUtils::Normalized(towards - from);
    return collider && direction != Vector3(0) ? collider->CastRay({from, direction}, distance)
                                               : std::nullopt;
}

ExplosionPoint BulletMagnet::GetExplosionPositionAndRotation(Vector3 originalPosition,
                                                             Vector3 targetPosition) const {
    const std::optional<RayHit> hit = Raycast(originalPosition, targetPosition, MAX_MAGNET_RAY_DISTANCE);
    if (!hit) return {targetPosition, GetTransform().Rotation()};
    return {hit->Point, BattleMap3DUtils::Orientate(-hit->Normal)};
}

}  // namespace zarn::view
