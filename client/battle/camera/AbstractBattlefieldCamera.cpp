#include "client/battle/camera/AbstractBattlefieldCamera.h"

#include "client/battle/entities/ComponentEventExecutor.h"

namespace zarn::view {

void AbstractBattlefieldCamera::OnCreated() {
    m_cachedCamera = Object().GetComponent<Camera>();
    HVLogger::AssertIsNotNull(m_cachedCamera);
    TranslateDisableLocker.OnLockChanged.Add(this, &AbstractBattlefieldCamera::OnLockChanged);
}

void AbstractBattlefieldCamera::OnLockChanged() {
    if (TranslateDisableLocker.IsLocked()) StopMovement(StopMovementStyle::MoveToTarget);
}

float AbstractBattlefieldCamera::RotationX() const {
    const float part = (Distance() - m_distanceMin) / (DistanceMaxExt() - m_distanceMin);
    return Mix(m_angulationMin, m_angulationMax, std::clamp(part, 0.0f, 1.0f));
}

float AbstractBattlefieldCamera::Distance01() const {
    if (m_distanceMax == m_distanceMin) return 0;
    return std::clamp((Distance() - m_distanceMin) / (m_distanceMax - m_distanceMin), 0.0f, 1.0f);
}

float AbstractBattlefieldCamera::EnsureRangeRotationY(float angle) {
    return std::clamp(angle - std::floor(angle / 360) * 360, 0.0f, 360.0f);
}

float AbstractBattlefieldCamera::EnsureRangeDistance(float distance, bool useDistanceMaxExt) const {
    return distance < m_distanceMin
               ? m_distanceMin
               : std::min(distance, useDistanceMaxExt ? DistanceMaxExt() : m_distanceMax);
}

void AbstractBattlefieldCamera::CheckStill() const {
    if (IsCameraMoved()) throw InvalidOperationException();
}

void AbstractBattlefieldCamera::SetPosition(Vector3 position) {
    CheckStill();
    TranslateToWithoutStopping({position, RotationY(), Distance()}, true);
}

void AbstractBattlefieldCamera::SetRotationY(float rotationY) {
    CheckStill();
    TranslateToWithoutStopping({Position(), rotationY, Distance()}, true);
}

void AbstractBattlefieldCamera::SetDistance(float distance) {
    CheckStill();
    TranslateToWithoutStopping({Position(), RotationY(), distance});
}

void AbstractBattlefieldCamera::SetDistanceMin(float distance) { SetLimit(m_distanceMin, distance); }

void AbstractBattlefieldCamera::SetDistanceMax(float distance) { SetLimit(m_distanceMax, distance); }

void AbstractBattlefieldCamera::SetLimit(float& limit, float distance) {
    CheckStill();
    if (std::abs(distance - limit) < FLOAT_EPSILON) return;
    limit = distance;
    m_location.Distance =
        &limit == &m_distanceMin ? std::min(distance, m_distanceMax) : std::max(distance, m_distanceMin);
    Apply();
}

void AbstractBattlefieldCamera::SetAngulation(float min, float max) {
    CheckStill();
    m_angulationMin = min;
    m_angulationMax = max;
    Apply();
}

void AbstractBattlefieldCamera::TranslateTo(const CameraLocation& location, bool useDistanceMaxExt) {
    StopMovement(StopMovementStyle::NotMoving);
    TranslateToWithoutStopping(location, useDistanceMaxExt);
}

void AbstractBattlefieldCamera::TranslateToWithoutStopping(const CameraLocation& location,
                                                           bool useDistanceMaxExt) {
    constexpr float kSamePlace = 1e-5f;
    if (TranslateDisableLocker.IsLocked()) return;
    const CameraLocation next{EnsureRangePosition(location.Position),
                              EnsureRangeRotationY(location.RotationY),
                              EnsureRangeDistance(location.Distance, useDistanceMaxExt)};
    if (glm::distance(next.Position, Position()) < kSamePlace &&
        std::abs(next.RotationY - RotationY()) < FLOAT_EPSILON &&
        std::abs(next.Distance - Distance()) < FLOAT_EPSILON) {
        return;
    }
    m_location = next;
    Apply();
}

void AbstractBattlefieldCamera::Apply() {
    const Quaternion rotation = FromEuler({RotationX(), RotationY(), 0});
    GetTransform().SetLocalRotation(rotation);
    GetTransform().SetLocalPosition(Position() - rotation * kForward * Distance());
    HVSafeInvoke([this] { OnCameraTransformChanged(); });
}

void AbstractBattlefieldCamera::StartMovement(std::shared_ptr<CameraEngine> cameraEngine) {
    if (!cameraEngine) throw ArgumentNullException("cameraEngine");
    if (TranslateDisableLocker.IsLocked()) return;
    StopMovement(StopMovementStyle::MoveToTarget);
    m_cameraEngine = std::move(cameraEngine);
    OnUpdate();
}

void AbstractBattlefieldCamera::OnUpdate() {
    const std::shared_ptr<CameraEngine> engine = m_cameraEngine;
    if (!engine) return;
    const CameraEngine::Step step = engine->Update();
    TranslateToWithoutStopping(step.Location, step.UseDistanceMaxExt);
    if (step.IsFinished && engine == m_cameraEngine) StopMovement(StopMovementStyle::NotMoving);
}

void AbstractBattlefieldCamera::StopMovement(StopMovementStyle stopStyle) {
    const std::shared_ptr<CameraEngine> engine = std::exchange(m_cameraEngine, nullptr);
    if (!engine) return;
    if (stopStyle != StopMovementStyle::NotMoving && engine->StopStyle() != StopMovementStyle::NotMoving)
        TranslateToWithoutStopping(engine->GetTarget());
    SafeRaise(OnMovementFinished);
}

}  // namespace zarn::view
