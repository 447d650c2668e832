#include "client/battle/animation/UnitKindAnimations.h"

#include "client/art/Models.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

using enum WrapMode;

namespace {

/// Null, and an error in the log, where the model has none.
const AbstractClientWeapon* MainWeaponOf(const ClientUnit& unit, const Component& animation) {
    const AbstractClientWeapon* const weapon = unit.Weapons().empty() ? nullptr : unit.Weapons()[0];
    if (!weapon)
        HVLogger::Error(
            fmt::format("{}::Can't play attack animation for null weapon.", animation.ShortTypeName()));
    return weapon;
}

}  // namespace

void WorkerAnimation::Initiate(ClientUnit& unit) {
    UnitAnimation::Initiate(unit);
    for (const CargoClips* cargo : {&Lumber, &Gold}) {
        TuneAnimation(cargo->Attack, Once, kAttackLayer, AttackBlendMode);
        TuneAnimation(cargo->Idle, Loop);
        TuneAnimation(cargo->Move, Loop);
    }
    for (const AnimationData* clip : {&HarvestLumber, &Construction}) TuneAnimation(*clip, Once);
    ShowLoad(nullptr);
}

const WorkerAnimation::CargoClips* WorkerAnimation::Cargo() const {
    if (!m_unit || !m_unit->UnitCargo().HasSomething()) return nullptr;
    return m_unit->UnitCargo().Type == ClientUnitCargoType::Gold ? &Gold : &Lumber;
}

void WorkerAnimation::ShowLoad(const CargoClips* cargo) const {
    for (const CargoClips* kind : {&Lumber, &Gold}) {
        Transform* const load = art::FindJoint(Object(), kind->Joint);
        if (!load) continue;
        load->SetLocalScale(Vector3(1));
        load->Object().SetActive(kind == cargo);
    }
}

void WorkerAnimation::PlayIdle() {
    ShowLoad(Cargo());
    Cargo() ? CrossFade(IdleOf(Cargo()->Idle, Cargo()->BattleIdle)) : UnitAnimation::PlayIdle();
}

void WorkerAnimation::PlayMove(bool rotate, UnitMoveEnum movingType) {
    ShowLoad(Cargo());
    Cargo() ? CrossFade(Cargo()->Move) : UnitAnimation::PlayMove(rotate, movingType);
}

void WorkerAnimation::PlayAbility(ClientAbilityType type, int duration, float startTime) {
    if (type == ClientAbilityType::Construction) return CrossFade(Construction);
    if (type == ClientAbilityType::HarvestLumber) return CrossFadeMultiQueued(HarvestLumber, Idle);
    UnitAnimation::PlayAbility(type, duration, startTime);
}

void WorkerAnimation::Attack(int weaponIndex, float multiplier, bool isMoving) {
    Cargo() ? Blend(Cargo()->Attack, multiplier) : UnitAnimation::Attack(weaponIndex, multiplier, isMoving);
}

void WorkerAnimation::PlayDie(ShellCategoryEnum deathType) {
    UnitAnimation::PlayDie(deathType);
    if (!Cargo()) return;
    CrossFadeInstantly(Cargo()->Die);
    VaryDeathSpeed(Cargo()->Die);
}

void KnightAnimation::Initiate(ClientUnit& unit) {
    UnitAnimation::Initiate(unit);
    for (const AnimationData* clip : {&AttackRight, &AttackLeft})
        TuneAnimation(*clip, Once, kAttackLayer, AttackBlendMode);
}

void KnightAnimation::Attack(int weaponIndex, float multiplier, bool isMoving) {
    if (weaponIndex != 0) return UnitAnimation::Attack(weaponIndex, multiplier, isMoving);
    const AbstractClientWeapon* const weapon = MainWeaponOf(*m_unit, *this);
    if (!weapon) return;
    const bool isLeft =
        weapon->Target() && GetTransform().InverseTransformPoint(weapon->Target()->TargetPosition()).z >= 0;
    Blend(isLeft ? AttackLeft : AttackRight, multiplier);
    NotifyShot(0, 0, isMoving);
}

void KnightAnimation::StopAllAttacks() {
    UnitAnimation::StopAllAttacks();
    Stop(AttackRight);
    Stop(AttackLeft);
}

void ChampionAnimation::Initiate(ClientUnit& unit) {
    UnitAnimation::Initiate(unit);
    TuneAnimation(MoveSpurt, Loop);
    TuneAnimation(AttackSpurt, Once, kAttackLayer, AttackBlendMode);
    SpurtStrikeUntil = -1;
}

void ChampionAnimation::MoveCrossFade(UnitMoveEnum movingType) {
    CrossFade(movingType == UnitMoveEnum::SPURT ? MoveSpurt : Move);
}

void ChampionAnimation::Attack(int weaponIndex, float multiplier, bool isMoving) {
    if (weaponIndex == 0 && !MainWeaponOf(*m_unit, *this)) return;
    if (weaponIndex == 0 && ClientBattleContext::CurrentTick() <= SpurtStrikeUntil)
        return Blend(AttackSpurt, multiplier);
    UnitAnimation::Attack(weaponIndex, multiplier, isMoving);
}

void LineAttackerAnimation::Initiate(ClientUnit& unit) {
    UnitAnimation::Initiate(unit);
    for (const AnimationData* clip : {&AttackIn, &AttackOut}) TuneAnimation(*clip, Once, kAttackLayer);
    TuneAnimation(AttackLoop, Loop, kAttackLayer);
}

void LineAttackerAnimation::PlayAttackIn() {
    StopAllRoutines();
    CrossFade(AttackIn);
    StartRoutine(LoopAfterAttackIn());
}

// The model's own queue waits for all clips, and the idle below these never ends.
Routine LineAttackerAnimation::LoopAfterAttackIn() {
    co_yield RoutineWait::Until([this] { return !IsPlaying(AttackIn); });
    PlayAttackLoop();
}

void LineAttackerAnimation::PlayAttackOut() {
    StopAllRoutines();
    if (IsPlaying(AttackIn) || IsPlaying(AttackLoop)) CrossFadeMultiQueued(AttackOut, Idle);
}

void LineAttackerAnimation::PlayDie(ShellCategoryEnum deathType) {
    StopAllRoutines();
    StopAllAnimations();
    UnitAnimation::PlayDie(deathType);
}

void AbominationAnimation::Initiate(ClientUnit& unit) {
    UnitAnimation::Initiate(unit);
    TuneAnimation(AbilityBlended, Loop, kAbilityLayer);
    m_currentAbilityAnimation = {};
}

void AbominationAnimation::PlayIdle() {
    IsMoving = false;
    CrossFade(CurrentIdle(), 1, MoveFadeLength);
}

void AbominationAnimation::StartActiveAbility(int abilityDuration) {
    BeWary(abilityDuration * 1000 / TICKS_IN_SECOND);
    StopAllRoutines();
    StartRoutine(PlayAbilityClips());
}

Routine AbominationAnimation::PlayAbilityClips() {
    Blend(m_currentAbilityAnimation = ActiveAbility);
    co_yield RoutineWait::For(Seconds(LengthOf(ActiveAbility).value_or(0)));
    Blend(m_currentAbilityAnimation = AbilityBlended);
}

void AbominationAnimation::CancelAbility() {
    if (m_currentAbilityAnimation && m_currentAbilityAnimation.Value == ActiveAbility.Value)
        HVLogger::Info(
            "AbominationAnimation.StartAbilityAsync::Ability animation has been cancelled because of dying "
            "or stun");
    StopAllRoutines();
    m_currentAbilityAnimation = {};
}

void AbominationAnimation::StopActiveAbility() {
    constexpr float kFadeOut = 0.5f;
    CancelAbility();
    StopAnimationSmooth(AbilityBlended, kFadeOut);
}

void AbominationAnimation::PlayDie(ShellCategoryEnum deathType) {
    CancelAbility();
    Stop(AbilityBlended);
    UnitAnimation::PlayDie(deathType);
}

}  // namespace zarn::view
