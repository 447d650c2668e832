#include "client/battle/flight/OrientationEngines.h"

#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/map/ClientBattleMap.h"
#include "client/battle/units/ClientUnit.h"
#include "client/battle/units/UnitMoveEngine.h"
#include "core/geometry/Util3d.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::view {

using namespace BattleMap3DUtils;

void UnitRollOrientationEngine::Create() {
    AbstractUnitComponent::Create();
    m_activationState = ActivationState::Deactivated;
    m_targetTick = 0;
    m_currentRollAngle = m_targetRollAngle = 0;
    SetEnabled(false);
}

// Which of its two states flies is up to the rules: a glider rolls along the ground in its normal one.
void UnitRollOrientationEngine::Arm() {
    const bool flies = m_owner->PrototypeState().Altitude > 0;
    m_activationState = flies ? ActivationState::Pause : ActivationState::Deactivated;
    m_targetRollAngle = 0;
    m_targetTick = 0;
    m_prevAngle = m_nextAngle = m_owner->Angle();
}

void UnitRollOrientationEngine::ToBirth(ClientBuilding*) { Arm(); }
void UnitRollOrientationEngine::ToTakeoff() { Arm(); }
void UnitRollOrientationEngine::ToSpecMode(int) { Arm(); }

void UnitRollOrientationEngine::ToOff() {
    if (m_activationState != ActivationState::Activated) return;
    m_activationState = ActivationState::Pause;
    SetEnabled(false);
}

void UnitRollOrientationEngine::ToOn() {
    if (m_activationState != ActivationState::Pause) return;
    m_activationState = ActivationState::Activated;
    SetEnabled(true);
}

bool UnitRollOrientationEngine::OnAnimationEvent(const AnimationEvent& event) {
    if (event.Function != "ToOn" && event.Function != "ToOff") return false;
    event.Function == "ToOn" ? ToOn() : ToOff();
    return true;
}

void UnitRollOrientationEngine::ToRotate(float targetAngle) {
    if (m_activationState == ActivationState::Deactivated) return;
    const bool isReversed = (m_nextAngle > m_prevAngle) != (m_nextAngle < targetAngle);
    if (m_activationState == ActivationState::Pause || isReversed)
        m_stepRollAngle = AngleFactor * STEP_ROLL_ANGLE_MAX * (isReversed ? 2 : 1);
    m_activationState = ActivationState::Activated;
    SetEnabled(true);

    m_prevAngle = std::exchange(m_nextAngle, targetAngle);
    m_targetTick = BattleTimeUtils::Tick();
    m_targetRollAngle = std::clamp(DeltaAngle(m_prevAngle, targetAngle) * AngleFactor, -AngleMax, AngleMax);
}

void UnitRollOrientationEngine::ApproachTarget() {
    const float step = m_stepRollAngle * static_cast<float>(FrameLoop::Current().Delta().count());
    const float way = m_targetRollAngle - m_currentRollAngle;
    m_currentRollAngle += std::clamp(way, -step, step);
    if (step > std::abs(way)) m_stepRollAngle = AngleFactor * STEP_ROLL_ANGLE_MIN;
}

void UnitRollOrientationEngine::OnLateUpdate() {
    constexpr float kLevel = 0.1f;
    if (!m_owner || !m_owner->IsExists()) return;
    ApproachTarget();
    if (std::abs(m_currentRollAngle - m_targetRollAngle) < kLevel && std::abs(m_currentRollAngle) < kLevel) {
        m_currentRollAngle = 0;
        if (m_activationState == ActivationState::Activated) m_activationState = ActivationState::Pause;
        SetEnabled(false);
    }
    if (m_targetTick < BattleTimeUtils::Tick()) {
        m_targetRollAngle = 0;
        m_stepRollAngle = AngleFactor * STEP_ROLL_ANGLE_MAX;
    }
    GetTransform().SetRotation(RotateAroundOrientation(m_owner->Orientation(), m_owner->Angle()) *
                               FromEuler({-m_currentRollAngle, 0, 0}));
    m_owner->MoveEngine().OnTransformChanged();
}

void UnitSpecToModeOrientationEngine::Create() {
    AbstractUnitComponent::Create();
    m_targetOrientation = DefaultOrientationVector;
}

void UnitSpecToModeOrientationEngine::ToSpecMode(int duration) {
    if (m_owner->PrototypeState().Vertical == UnitStateVerticalType::TILT_PROHIBITED) {
        m_targetOrientation = DefaultOrientationVector;
    } else if (const auto ground = BattleSurfaceUtils::RaycastDownOnSurfaceFast(m_owner->Position());
               ground.Collider) {
        m_targetOrientation = ground.Orientation;
    } else {
        HVLogger::WarningFmt("AirUnitSpecToModeEngine: Air unit has landed outside terrain (unit Id = {})",
                             m_owner->Id());
    }
    if (Util3d::IsVectorEqual(m_owner->Orientation(), m_targetOrientation, 1e-6f)) return;
    StopAllRoutines();
    StartRoutine(Turn(std::chrono::milliseconds(duration * LogicExecutor::TickInGameTime())));
}

Routine UnitSpecToModeOrientationEngine::Turn(Seconds duration) {
    const Vector3 originalOrientation = m_owner->Orientation();
    Seconds spent{0};
    do {
        co_yield RoutineWait::NextFrame();
        if (!m_owner->IsExists()) break;
        spent += FrameLoop::Current().Delta();
        const float part = spent < duration ? static_cast<float>(spent / duration) : 1;
        m_owner->SetBearing(Mix(originalOrientation, m_targetOrientation, part), m_owner->Angle());
        m_owner->MoveEngine().OnTransformChanged();
    } while (spent < duration);
}

}  // namespace zarn::view
