#include "client/battle/animation/SpecialUnitAnimation.h"

#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/units/ClientUnit.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

void SpecialUnitAnimation::Initiate(ClientUnit& unit) {
    using enum WrapMode;
    UnitAnimation::Initiate(unit);
    for (const AnimationData* clip : {&SpecialTo, &SpecialFrom}) TuneAnimation(*clip, Once);
    for (const AnimationData* clip : {&SpecialIdle, &SpecialMove}) TuneAnimation(*clip, Loop);
    for (const AnimationData* clip : {&SpecialActiveAbility, &SpecialPassiveAbility})
        TuneAnimation(*clip, Default);
    TuneAnimation(SpecialDie, ClampForever);
    for (const AnimationPool& clips : SpecialAttacks)
        TuneAnimations(clips, Once, kAttackLayer, AttackBlendMode);
}

void SpecialUnitAnimation::AnimationOnEnable() {
    UnitAnimation::AnimationOnEnable();
    SetRandomTimeForAnimation(SpecialIdle);
    SetRandomTimeForAnimation(SpecialMove);
}

void SpecialUnitAnimation::PlayIdle() {
    AnimationOnEnable();
    IsInSpecialMode() ? CrossFade(SpecialIdle) : UnitAnimation::PlayIdle();
}

void SpecialUnitAnimation::PlayMove(bool, UnitMoveEnum) {
    AnimationOnEnable();
    CrossFade(IsInSpecialMode() ? SpecialMove : Move);
}

void SpecialUnitAnimation::PlayAbility(ClientAbilityType type, int duration, float startTime) {
    if (!IsInSpecialMode() || duration > 0) return UnitAnimation::PlayAbility(type, duration, startTime);
    if (type == ClientAbilityType::ActiveAbility) CrossFadeMultiQueued(SpecialActiveAbility, SpecialIdle);
    if (type == ClientAbilityType::PassiveAbility) CrossFadeMultiQueued(SpecialPassiveAbility, SpecialIdle);
}

void SpecialUnitAnimation::Attack(int weaponIndex, float multiplier, bool isMoving) {
    int attackIndex = -1;
    if (HasAttacks(weaponIndex, "SpecialUnitAnimation.Shoot"))
        Blend(
            IsInSpecialMode() ? Pick(SpecialAttacks[weaponIndex], &attackIndex) : Pick(Attacks[weaponIndex]),
            multiplier);
    NotifyShot(weaponIndex, attackIndex, isMoving);
}

void SpecialUnitAnimation::StopAttack(int weaponIndex) {
    if (!HasAttacks(weaponIndex, "SpecialUnitAnimation.StopAttack")) return;
    for (const AnimationProbability& clip : SpecialAttacks[weaponIndex])
        StopAnimationSmooth(clip.Value, AttackFadeOutLength);
}

void SpecialUnitAnimation::StopAllAttacks() {
    UnitAnimation::StopAllAttacks();
    for (const AnimationPool& clips : SpecialAttacks) Stop(clips);
}

void SpecialUnitAnimation::PlayDie(ShellCategoryEnum) {
    StopAllAttacks();
    Stop(Stunned);
    Clip clip = IsInSpecialMode() ? SpecialDie : Die;
    CrossFade(clip);
    VaryDeathSpeed(clip);
}

void SniperAnimation::Initiate(ClientUnit& unit) {
    SpecialUnitAnimation::Initiate(unit);
    TuneAnimation(SniperReloading, WrapMode::Once);
}

void SniperAnimation::Attack(int weaponIndex, float multiplier, bool isMoving) {
    SpecialUnitAnimation::Attack(weaponIndex, multiplier, isMoving);
    StopRoutine(m_shot);
    if (const AbstractClientWeapon* const weapon = m_unit->Weapon(weaponIndex))
        m_shot = StartRoutine(ReloadAfter(Seconds(weapon->Prototype().ShotStart / TICKS_IN_SECOND)));
}

Routine SniperAnimation::ReloadAfter(Seconds shotStart) {
    co_yield RoutineWait::For(shotStart);
    if (IsPlaying(SniperReloading)) co_return;
    IsInSpecialMode() ? CrossFadeMultiQueuedMoving(SniperReloading, SpecialIdle, SpecialMove)
                      : CrossFadeMultiQueuedMoving(SniperReloading, CurrentIdle(), Move);
}

void SniperAnimation::PlayIdle() {
    IsMoving = false;
    // It follows the reloading by itself, unless that is only fading out behind a step.
    const bool isReloading = IsPlaying(SniperReloading) && !IsPlaying(IsInSpecialMode() ? SpecialMove : Move);
    if (!isReloading) SpecialUnitAnimation::PlayIdle();
}

void SniperAnimation::PlayMove(bool rotate, UnitMoveEnum movingType) {
    IsMoving = true;
    SpecialUnitAnimation::PlayMove(rotate, movingType);
}

void SniperAnimation::PlaySpecialFrom() {
    StopSniperAttack();
    SpecialUnitAnimation::PlaySpecialFrom();
}

void SniperAnimation::StopAttack(int weaponIndex) {
    StopRoutine(m_shot);
    SpecialUnitAnimation::StopAttack(weaponIndex);
}

void SniperAnimation::StopAllAttacks() {
    StopRoutine(m_shot);
    SpecialUnitAnimation::StopAllAttacks();
}

bool SniperAnimation::CanPlaySubIdle() const {
    const bool isShooting = !SpecialAttacks[0].empty() && IsPlaying(SpecialAttacks[0][0].Value);
    return !isShooting && !HasFlag(m_unit->States(), ClientUnitStates::Targeted) && IsInSpecialMode() &&
           IsPlaying(SpecialIdle);
}

}  // namespace zarn::view
