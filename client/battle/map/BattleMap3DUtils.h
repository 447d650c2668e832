#pragma once

#include <cmath>
#include <optional>

#include "core/geometry/RectI.h"
#include "platform/math/Math.h"

namespace zarn {
class Camera;
class Collider;
class SceneObject;
}  // namespace zarn

namespace zarn::view {

namespace LayerManager {
inline constexpr int LAYER_HIDDEN = 0, LAYER_WATER = 4, LAYER_TERRAIN = 12, LAYER_UNIT = 17,
                     LAYER_BUILDING = 18, LAYER_SHIP = 20, LAYER_EFFECT = 21;
inline constexpr int kSurfaceMask = 1 << LAYER_WATER | 1 << LAYER_TERRAIN;
}  // namespace LayerManager

/// Without a collider nothing was hit, and the point lies at height 0.
struct SurfaceRaycastHit {
    Vector3 Point{0};
    Vector3 Orientation = kUp;
    zarn::Collider* Collider = nullptr;
};

struct BattlefieldRaycastHit {
    zarn::SceneObject* SceneObject = nullptr;  // none for the ground
    Vector3 Point{0};
};

/// Between the simulation's numbers and the scene. A cell is 1 in the world and 100 in the logic, whose
/// origin is the middle of the first cell; the logic's y is the world's z, and its angles run the other way.
///
/// What casts a ray or takes a camera is for the main thread, the rest for any.
namespace BattleMap3DUtils {

inline constexpr Vector3 DefaultOrientationVector = kUp;
inline constexpr int kLogicCell = 100;
inline constexpr float kRayHeight = 1000;

inline int Floor(float value) { return static_cast<int>(std::floor(value)); }

inline Point2I CellUnderPoint(Vector3 point) { return {Floor(point.x), Floor(point.z)}; }
inline Vector3 CellToCellWorldPoint(Point2I cell) { return {cell.X, 0, cell.Y}; }
inline Vector3 CellToCenterCellWorldPoint(Point2I cell) { return {cell.X + 0.5f, 0, cell.Y + 0.5f}; }

inline Point2I CellToCenterCellLogicPoint(Point2I cell) { return cell * kLogicCell; }
inline Point2I CellUnderLogicPoint(int x, int y) { return {(x + 50) / kLogicCell, (y + 50) / kLogicCell}; }
inline int CellCountToLogicSize(int cellCount) { return cellCount * kLogicCell; }
Point2I EnsureLogicPointWithinMap(Point2I logicPoint, int width, int height);

inline float LogicSizeToWorldSize(float logicSize) { return logicSize / kLogicCell; }
/// Halves go to the even number.
inline int WorldSizeToLogicSize(float worldSize) {
    return static_cast<int>(std::lrint(worldSize * kLogicCell));
}
inline Vector3 LogicPointToWorldPoint(int x, int y, int height = 0) {
    return {LogicSizeToWorldSize(x) + 0.5f, LogicSizeToWorldSize(height), LogicSizeToWorldSize(y) + 0.5f};
}
inline Point2I WorldPointToLogicPoint(Vector3 point) {
    return {WorldSizeToLogicSize(point.x - 0.5f), WorldSizeToLogicSize(point.z - 0.5f)};
}
inline Point2I LogicPixelUnderPoint(Vector3 point) {
    return {Floor((point.x - 0.5f) * kLogicCell), Floor((point.z - 0.5f) * kLogicCell)};
}
inline Vector2 LogicPixelToWorldPoint(Vector2 pixel) { return (pixel + 50.0f) / float{kLogicCell}; }

inline float LogicAngleToWorldAngle(float angle) { return angle == 0 ? 0 : 360 - angle; }
inline int WorldAngleToLogicAngle(int angle) { return angle == 0 ? 0 : 360 - angle; }
inline int LogicOffsetAngleToWorldAngle(int angle) { return -angle; }
/// The short way round: above -180, up to 180.
float DeltaAngle(float originalAngle, float targetAngle);
inline float ShortestRotationAngle(float originalAngle, float targetAngle) {
    return originalAngle + DeltaAngle(originalAngle, targetAngle);
}

/// Tilts what stands upright onto that direction.
Quaternion Orientate(Vector3 orientation);
inline Quaternion Orientate(float angle) { return glm::angleAxis(angle * kDegreesToRadians, kUp); }
inline Quaternion RotateAroundOrientation(Vector3 orientation, float angle) {
    return Orientate(orientation) * Orientate(angle);
}
/// Models point along x.
inline Quaternion OrientateBullet(Vector3 direction) { return LookRotation(direction) * Orientate(-90.0f); }
inline Quaternion InverseBulletOrientation(Quaternion rotation) {
    return OrientateBullet(-glm::axis(rotation));
}
/// Zero for what is too short to have a direction.
Vector3 Normalized(Vector3 vector);

/// Heights do not count.
bool CheckPointInRadius(Vector3 one, Vector3 other, float radius);
RectI GetColliderScreenBounds(const Collider& collider, const Camera& camera);
Vector3 GetPointOutsideCollider(const Collider& collider, float missZoneSize);

inline Ray RayDownAt(float x, float z) { return {{x, kRayHeight, z}, -kUp}; }
SurfaceRaycastHit RaycastDownOnSurface(float x, float z, int layerMask = LayerManager::kSurfaceMask);
inline Vector3 GetPointOnSurface(Vector3 point) { return RaycastDownOnSurface(point.x, point.z).Point; }
inline float GetHeightOnSurface(float x, float z) { return RaycastDownOnSurface(x, z).Point.y; }

/// Beside the map the ground goes on at height 0.
std::optional<Vector3> TryPointOnSurfaceByRay(const Ray& ray);
/// The origin, and an error in the log, for a ray into the sky.
Vector3 PointOnSurfaceByRay(const Ray& ray);
Vector3 PointOnSurfaceByScreenPoint(Vector2 screenPoint, const Camera& camera);
std::optional<BattlefieldRaycastHit> TryGetSceneObjectByScreenPoint(Vector2 screenPoint, int layerMask,
                                                                    const Camera& camera);

std::string VectorText(Vector3 vector, int decimals = 2);

}  // namespace BattleMap3DUtils

/// Pulls points on the far edges of the map a little inwards, so that rays there still meet the ground.
struct MapCoordinateCorrector {
    int Width, Height;

    float GetX(float x) const { return Correct(x, Width); }
    float GetY(float y) const { return Correct(y, Height); }

 private:
    static float Correct(float value, int edge) {
        return std::abs(value - edge) < 0.0001f ? value - 0.01f : value;
    }
};

}  // namespace zarn::view
