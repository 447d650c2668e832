#pragma once

#include <memory>

#include "client/app/utils/Locker.h"
#include "platform/render/Camera.h"

namespace zarn::view {

/// Where the camera looks, from which side and from how far.
struct CameraLocation {
    Vector3 Position{0};
    float RotationY = 0, Distance = 1;
};

/// On a movement: whether it may jump to its end when it is broken off. In a call: whether that is wanted.
ENUM(BattlefieldCameraStopMovementStyle, NotMoving, MoveToTarget, Whatever)

/// A movement of the camera over several frames.
class CameraEngine {
 public:
    struct Step {
        CameraLocation Location;
        bool IsFinished = false;
        bool UseDistanceMaxExt = false;
    };

    virtual ~CameraEngine() = default;
    virtual Step Update() = 0;
    virtual CameraLocation GetTarget() const = 0;
    virtual BattlefieldCameraStopMovementStyle StopStyle() const = 0;
};

/// A camera that circles a point of the ground, and looks down the more steeply the farther away it is.
class AbstractBattlefieldCamera : public Component {
 public:
    static constexpr float FLOAT_EPSILON = 0.0001f;
    using StopMovementStyle = BattlefieldCameraStopMovementStyle;

    Camera& CachedCamera() const { return *m_cachedCamera; }
    /// While anybody holds it the camera stays where it is, whatever it is told.
    Locker TranslateDisableLocker;

    const CameraLocation& Location() const { return m_location; }
    Vector3 Position() const { return m_location.Position; }
    float RotationY() const { return m_location.RotationY; }
    float RotationX() const;
    float Distance() const { return m_location.Distance; }
    /// From 0 at the nearest to 1 at the farthest.
    float Distance01() const;

    // These throw while a movement runs.
    void SetPosition(Vector3 position);
    void SetRotationY(float rotationY);
    void SetDistance(float distance);
    /// A new limit also becomes the distance.
    void SetDistanceMin(float distance);
    void SetDistanceMax(float distance);
    /// The pitch at the nearest and at the farthest.
    void SetAngulation(float min, float max);

    float DistanceMin() const { return m_distanceMin; }
    float DistanceMax() const { return m_distanceMax; }
    /// How far a gesture may overshoot.
    float DistanceMaxExt() const { return m_distanceMax * DistanceMaxExtFactor; }
    float DistanceMaxExtFactor = 1.25f;

    virtual Vector3 EnsureRangePosition(Vector3 position) const { return position; }
    static float EnsureRangeRotationY(float angle);
    float EnsureRangeDistance(float distance, bool useDistanceMaxExt = false) const;

    /// These end a movement that runs; the last does not.
    void TranslateTo(const CameraLocation& location, bool useDistanceMaxExt = false);
    void TranslateTo(Vector3 position) { TranslateTo(CameraLocation{position, RotationY(), Distance()}); }
    void TranslateToWithoutStopping(const CameraLocation& location, bool useDistanceMaxExt = false);

    bool IsCameraMoved() const { return m_cameraEngine != nullptr; }
    CameraEngine* Engine() const { return m_cameraEngine.get(); }
    void StartMovement(std::shared_ptr<CameraEngine> cameraEngine);
    void StopMovement(StopMovementStyle stopStyle);
    /// However it has ended.
    Event<> OnMovementFinished;

 protected:
    void OnCreated() override;
    void OnUpdate() override;
    virtual void OnCameraTransformChanged() {}
    void Apply();

 private:
    void CheckStill() const;
    void SetLimit(float& limit, float distance);
    void OnLockChanged();

    Camera* m_cachedCamera = nullptr;
    CameraLocation m_location;
    float m_distanceMin = 5, m_distanceMax = 70, m_angulationMin = 30, m_angulationMax = 80;
    std::shared_ptr<CameraEngine> m_cameraEngine;
};

}  // namespace zarn::view
