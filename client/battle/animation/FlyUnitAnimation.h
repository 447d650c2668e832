#pragma once

#include "client/battle/animation/UnitAnimation.h"

namespace zarn::view {

/// Of a unit that flaps its wings. Every clip has the beat in it, so the next one begins at the point of the
/// beat where the last one is.
class FlyUnitAnimation final : public UnitAnimation {
 public:
    TYPE_NAME("FlyUnitAnimation")

    struct WingAttack {
        AnimationData Value;
        int PhaseMin = 0, PhaseMax = 100;  // per cent of a beat within which it may begin
    };
    std::vector<WingAttack> WingAttacks;                 // of the first weapon; the others have none
    std::map<std::string, int> PhaseCounts;              // the beats of each clip that has any
    std::map<std::string, AnimationData> PreAnimations;  // one beat that leads into a sub-idle
    float CustomPreBlendFadeLength = 0;

    void Initiate(ClientUnit& unit) override;
    void PlayIdle() override;
    void PlaySubIdle() override;
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlayAttack(int weaponIndex, float multiplier, bool isMoving) override;
    void StopAttack(int weaponIndex) override;
    void StopAllAttacks() override;

    void PlayTraining() override { LogUnsupported(); }
    void PlayBirth() override { LogUnsupported(); }
    void PlayJumpUp() override { LogUnsupported(); }
    void PlayJumpDown() override { LogUnsupported(); }
    void PlayAbility(ClientAbilityType, int, float) override { LogUnsupported(); }

 private:
    void AnimationOnEnable() override {}
    void OnLateUpdate() override;
    bool CanPlaySubIdle() const override;

    /// In seconds; 0 for a clip without beats.
    float BeatOf(Clip clip) const;
    /// From 0 to 1.
    float WingPhase() const;
    void PlayWingClipSynced(Clip clip);

    AnimationData m_currentWingData;  // the clip that has the beat
};

}  // namespace zarn::view
