#pragma once

#include "client/battle/animation/UnitAnimation.h"

namespace zarn::view {

/// Of a unit with a second stance, which has a set of clips of its own.
class SpecialUnitAnimation : public UnitAnimation {
 public:
    AnimationData SpecialTo, SpecialFrom, SpecialIdle, SpecialMove, SpecialDie;
    AnimationData SpecialActiveAbility, SpecialPassiveAbility;
    std::array<AnimationPool, 4> SpecialAttacks;  // by weapon

    void Initiate(ClientUnit& unit) override;
    void PlayIdle() override;
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlaySpecialTo() override { PlayThen(SpecialTo, SpecialIdle); }
    void PlaySpecialFrom() override { PlayThen(SpecialFrom, CurrentIdle()); }
    void PlayAbility(ClientAbilityType type, int duration, float startTime) override;
    void StopAttack(int weaponIndex) override;
    void StopAllAttacks() override;
    void PlayDie(ShellCategoryEnum deathType) override;

 protected:
    void AnimationOnEnable() override;
    void Attack(int weaponIndex, float multiplier, bool isMoving) override;

 private:
    /// A model without the first clip goes straight to the second.
    void PlayThen(Clip clip, Clip next) { clip ? CrossFadeMultiQueued(clip, next) : CrossFade(next); }
};

/// It reloads after each shot, and fidgets only while it lies in wait.
class SniperAnimation final : public SpecialUnitAnimation {
 public:
    AnimationData SniperReloading;

    void Initiate(ClientUnit& unit) override;
    void PlayIdle() override;
    void PlaySubIdle() override { CrossFadeMultiQueued(Pick(SubIdles), SpecialIdle); }
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlaySpecialFrom() override;
    void StopAttack(int weaponIndex) override;
    void StopAllAttacks() override;
    /// The shot that it has begun leads to no reloading.
    void StopSniperAttack() { StopAttack(0); }

 private:
    bool CanPlaySubIdle() const override;
    void Attack(int weaponIndex, float multiplier, bool isMoving) override;
    Routine ReloadAfter(Seconds shotStart);

    RoutineHandle m_shot;
};

}  // namespace zarn::view
