#include "client/battle/map/BattleMap3DUtils.h"

#include "core/geometry/Util3d.h"
#include "platform/math/Random.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"

namespace zarn::view::BattleMap3DUtils {

namespace {

std::optional<Vector3> PointOnPlane(const Ray& ray) {
    const std::optional<float> distance = Util3d::PlaneUp.Intersect(ray);
    return distance ? std::optional(ray.At(*distance)) : std::nullopt;
}

}  // namespace

Point2I EnsureLogicPointWithinMap(Point2I point, int width, int height) {
    const auto within = [](int value, int cells) { return std::clamp(value, -50, cells * kLogicCell - 51); };
    return {within(point.X, width), within(point.Y, height)};
}

float DeltaAngle(float originalAngle, float targetAngle) {
    const float turn = targetAngle - originalAngle;
    const float delta = std::clamp(turn - std::floor(turn / 360) * 360, 0.0f, 360.0f);
    return delta > 180 ? delta - 360 : delta;
}

Quaternion Orientate(Vector3 orientation) {
    const Vector3 direction = Normalized(orientation);
    return direction == Vector3(0) ? kNoRotation : Quaternion(DefaultOrientationVector, direction);
}

Vector3 Normalized(Vector3 vector) {
    const float length = glm::length(vector);
    return length > 1e-5f ? vector / length : Vector3(0);
}

bool CheckPointInRadius(Vector3 one, Vector3 other, float radius) {
    return glm::length(Util3d::Vector3To2(other - one)) < radius;
}

RectI GetColliderScreenBounds(const Collider& collider, const Camera& camera) {
    const auto [center, extents] = collider.WorldBounds();
    const auto corner = [&](float x, float z) {
        return camera.WorldToScreenPoint(center + extents * Vector3(x, 0, z));
    };
    const Bounds box = Bounds::Around(std::array{corner(1, 1), corner(-1, 1), corner(-1, -1), corner(1, -1)});
    const glm::ivec2 min(box.Min()), size(box.Size());
    return {min.x, min.y, size.x, size.y};
}

Vector3 GetPointOutsideCollider(const Collider& collider, float missZoneSize) {
    const Vector3 direction = Random::Direction();
    return collider.ClosestPoint(collider.WorldBounds().Center + direction) + direction * missZoneSize;
}

SurfaceRaycastHit RaycastDownOnSurface(float x, float z, int layerMask) {
    const std::optional<RayHit> hit = CastRay(RayDownAt(x, z), layerMask);
    return hit ? SurfaceRaycastHit{hit->Point, hit->Normal, hit->Body} : SurfaceRaycastHit{{x, 0, z}};
}

std::optional<Vector3> TryPointOnSurfaceByRay(const Ray& ray) {
    const std::optional<RayHit> hit = CastRay(ray, LayerManager::kSurfaceMask);
    return hit ? hit->Point : PointOnPlane(ray);
}

Vector3 PointOnSurfaceByRay(const Ray& ray) {
    if (const std::optional<Vector3> point = TryPointOnSurfaceByRay(ray)) return *point;
    HVLogger::Error(
        fmt::format("PointOnSurfaceByRay::Intersection point not found (ray.point={}, ray.direction={})",
                    VectorText(ray.Origin), VectorText(ray.Direction)),
        "PointOnSurfaceByRay::Intersection point not found");
    return Vector3(0);
}

Vector3 PointOnSurfaceByScreenPoint(Vector2 screenPoint, const Camera& camera) {
    return PointOnSurfaceByRay(camera.ScreenPointToRay(screenPoint));
}

std::optional<BattlefieldRaycastHit> TryGetSceneObjectByScreenPoint(Vector2 screenPoint, int layerMask,
                                                                    const Camera& camera) {
    using namespace LayerManager;
    const Ray ray = camera.ScreenPointToRay(screenPoint);
    if (const std::optional<RayHit> hit = CastRay(ray, layerMask)) {
        SceneObject& object = hit->Body->Object();
        const bool isSurface = object.Layer == LAYER_WATER || object.Layer == LAYER_TERRAIN;
        HVLogger::AssertFmt(isSurface || object.Layer == LAYER_UNIT || object.Layer == LAYER_BUILDING,
                            "Unexpected layer ({0})", object.Layer);
        return BattlefieldRaycastHit{isSurface ? nullptr : &object, hit->Point};
    }
    if (const std::optional<Vector3> point = PointOnPlane(ray)) return BattlefieldRaycastHit{nullptr, *point};
    HVLogger::Error(
        fmt::format("TryGetGameObjectByScreenPoint::Intersection point not found (ray={} along {})",
                    VectorText(ray.Origin, 4), VectorText(ray.Direction, 4)),
        "TryGetGameObjectByScreenPoint::Intersection point not found");
    return std::nullopt;
}

std::string VectorText(Vector3 vector, int decimals) {
    return fmt::format("({0:.{3}f}, {1:.{3}f}, {2:.{3}f})", vector.x, vector.y, vector.z, decimals);
}

}  // namespace zarn::view::BattleMap3DUtils
