#pragma once

#include "client/battle/entities/ComponentEvents.h"
#include "platform/animation/AnimationClip.h"

namespace zarn::view {

/// Banks an aircraft into its turns, the more the sharper they are.
class UnitRollOrientationEngine final : public AbstractUnitComponent,
                                        public IUnitBirth,
                                        public IUnitRotatableEngine,
                                        public IUnitLiftable,
                                        public IUnitSpecToMode,
                                        public AnimationEventReceiver {
 public:
    float AngleMax = 20;    // degrees
    float AngleFactor = 4;  // degrees of roll for one of turn
    float Roll() const { return m_currentRollAngle; }

    void Create() override;
    void ToBirth(ClientBuilding* trainer) override;
    void ToRotate(float targetAngle) override;
    void ToTakeoff() override;
    /// If that lands it, it does not roll until it takes off again.
    void ToSpecMode(int duration) override;

    /// For the events of clips: the roll stays as it is, and goes on again.
    void ToOff();
    void ToOn();
    bool OnAnimationEvent(const AnimationEvent& event) override;

 private:
    enum class ActivationState { Deactivated, Pause, Activated };
    /// Degrees a second, times the factor.
    static constexpr float STEP_ROLL_ANGLE_MAX = 22, STEP_ROLL_ANGLE_MIN = 2;

    // A turn sets the unit's bearing in every frame; the roll comes on top of that.
    void OnLateUpdate() override;
    void ApproachTarget();
    /// Waits for the next turn, if the unit is in a state that flies.
    void Arm();

    ActivationState m_activationState{};
    int m_targetTick = 0;
    float m_prevAngle = 0, m_nextAngle = 0;
    float m_currentRollAngle = 0, m_targetRollAngle = 0, m_stepRollAngle = 0;
};

/// Turns a unit between upright and along the slope, when only one of its two states leans with the ground.
class UnitSpecToModeOrientationEngine final : public AbstractUnitComponent, public IUnitSpecToMode {
 public:
    void Create() override;
    void ToSpecMode(int duration) override;

 private:
    Routine Turn(Seconds duration);

    Vector3 m_targetOrientation = kUp;
};

}  // namespace zarn::view
