#pragma once
#include "client/battle/animation/UnitAnimation.h"

namespace zarn::view {

/// How a clip goes with the beat of the wings.
struct WingAnimationData {
    int PhaseCount = 0;          // its beats
    AnimationData PreAnimation;  // of a sub-idle: one beat that leads into it
    /// Of an attack: from which to which per cent of a beat it may begin.
    std::pair<int, int> AnimationPhase{0, 100};
};

/// Of a unit that flaps its wings. Every clip has the beat in it, so the next one begins at the point of the
/// beat where the last one is. Only its first weapon has attacks.
class FlyUnitAnimation final : public UnitAnimation {
 public:
    std::map<std::string, WingAnimationData> WingData;  // by the names of the clips that have any
    float CustomPreBlendFadeLength = 0;

    void Initiate(ClientUnit& unit) override;
    void PlayIdle() override;
    void PlaySubIdle() override;
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlayAttack(int weaponIndex, float multiplier, bool isMoving) override;
    void StopAttack(int weaponIndex) override;
    void PlayDie(ShellCategoryEnum deathType) override;

    void PlayBirth() override { LogUnsupported(); }
    void PlayJumpUp() override { LogUnsupported(); }
    void PlayJumpDown() override { LogUnsupported(); }
    void PlayAbility(ClientAbilityType, int, float) override { LogUnsupported(); }
    float GetActiveAbilityDuration() const override;

 private:
    void AnimationOnEnable() override {}
    void OnLateUpdate() override;
    bool CanPlaySubIdle() const override;

    WingAnimationData WingDataOf(Clip clip) const;
    /// In seconds; 0 for a clip without beats.
    float BeatOf(Clip clip) const;
    /// From 0 to 1.
    float GetPhase() const;
    void PlayWingClipSynced(Clip clip);
    void PlayWingClipWithPreAnimation(Clip clip);
    Routine PlayAfter(AnimationData bridge, AnimationData clip);
    void StopSubIdles();

    AnimationData m_currentWingData;  // the clip that has the beat
};

}  // namespace zarn::view
