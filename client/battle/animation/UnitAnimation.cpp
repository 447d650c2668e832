#include "client/battle/animation/UnitAnimation.h"

#include "client/battle/logic/ParamNames.h"
#include "client/battle/units/ClientUnit.h"
#include "core/time/TimeUtils.h"
#include "core/values/RandomChoice.h"

namespace zarn::view {

void UnitAbstractAnimation::Initiate(ClientUnit& unit) {
    m_unit = &unit;
    Animation().PlaysAutomatically = true;
}

void UnitAbstractAnimation::Destroy() {
    AbstractEntityAnimation::Destroy();
    m_unit = nullptr;
}

bool UnitAbstractAnimation::IsInSpecialMode() const { return m_unit && m_unit->IsInSpecialMode(); }

void UnitAnimation::Initiate(ClientUnit& unit) {
    using enum WrapMode;
    UnitAbstractAnimation::Initiate(unit);
    for (const AnimationData* clip : {&Training, &Birth, &JumpDown}) TuneAnimation(*clip, Once);
    for (const AnimationData* clip : {&BattleIdle, &Idle, &Move}) TuneAnimation(*clip, Loop);
    for (const AnimationData* clip : {&JumpUp, &Die}) TuneAnimation(*clip, ClampForever);
    for (const AnimationData* clip : {&ActiveAbility, &PassiveAbility})
        TuneAnimation(*clip, Default, kAbilityLayer);
    for (const AnimationData* clip : {&Push, &Stunned}) TuneAnimation(*clip, Loop, kOverlayLayer);
    TuneAnimations(SubIdles, Once);
    TuneAnimations(Dies, ClampForever);
    for (const AnimationPool& clips : Attacks) TuneAnimations(clips, Once, kAttackLayer, AttackBlendMode);

    m_isBattleIdle = false;
    m_nextIdleDelay = Random::Range(IdleDelayMin, IdleDelayMax);
    m_subIdleTime = TimeUtils::GetMilliTicks() + m_nextIdleDelay;
    AnimationOnEnable();
}

void UnitAnimation::Destroy() {
    UnitAbstractAnimation::Destroy();
    m_isBattleIdle = false;
}

void UnitAnimation::AnimationOnEnable() {
    SetRandomTimeForAnimation(Idle);
    SetRandomTimeForAnimation(Move);
}

void UnitAnimation::OnLateUpdate() {
    if (!m_unit || !m_unit->IsExists() || (SubIdles.empty() && !BattleIdle)) return;
    const std::int64_t now = TimeUtils::GetMilliTicks();
    if (m_unit->ProcessState() == ClientUnitProcessState::Idle) {
        if (m_isBattleIdle && m_battleIdleTime + BattleIdleDelay < now) {
            m_isBattleIdle = false;
            PlayIdle();
        }
        if (m_subIdleTime >= now) return;
        if (CanPlaySubIdle()) PlaySubIdle();
        m_nextIdleDelay = Random::Range(IdleDelayMin, IdleDelayMax);
    }
    m_subIdleTime = now + m_nextIdleDelay;
}

bool UnitAnimation::CanPlaySubIdle() const {
    return !m_unit->IsStunned() && !IsInSpecialMode() && IsPlaying(Idle);
}

void UnitAnimation::PlayIdle() {
    IsMoving = false;
    CrossFade(CurrentIdle());
}

void UnitAnimation::PlaySubIdle() { CrossFadeMultiQueued(Pick(SubIdles), Idle); }

void UnitAnimation::PlayMove(bool rotate, UnitMoveEnum movingType) {
    AnimationOnEnable();
    IsMoving = true;
    if (StopAttackOnMove && !rotate) StopAllAttacks();
    MoveCrossFade(movingType);
}

void UnitAnimation::LogUnsupported() const {
    HVLogger::Error("Unit use incorrect UnitAnimation component",
                    {{CEParamNameS::Unit, m_unit ? m_unit->ToString() : Object().Name}});
}

void UnitAnimation::PlayJumpUp() { IsJumping ? CrossFade(JumpUp, 1, CustomJumpFadeLength) : Blend(Push); }

void UnitAnimation::PlayJumpDown() {
    if (IsJumping) return CrossFade(JumpDown, 1, CustomJumpFadeLength);
    StopAnimationSmooth(Push, PushFading);
    PlayIdle();
}

void UnitAnimation::PlayStun() {
    if (m_unit->IsDead() || !Stunned) return;
    StopAllAttacks();
    StopAbilities();
    Blend(Stunned);
}

void UnitAnimation::BeWary(int longer) {
    m_battleIdleTime = TimeUtils::GetMilliTicks() + longer;
    m_isBattleIdle = true;
}

void UnitAnimation::PlayAbility(ClientAbilityType type, int duration, float startTime) {
    BeWary();
    if (type != ClientAbilityType::ActiveAbility && type != ClientAbilityType::PassiveAbility) return;
    Clip clip = type == ClientAbilityType::ActiveAbility ? ActiveAbility : PassiveAbility;
    if (const std::optional<float> length = LengthOf(clip))
        Blend(clip, duration > 0 ? *length / (duration / TICKS_IN_SECOND) : 1, startTime);
}

void UnitAnimation::StopAbilities() {
    for (const AnimationData* clip : {&ActiveAbility, &PassiveAbility}) Stop(*clip);
}

AnimationData UnitAnimation::Pick(const AnimationPool& clips, int* index) {
    const AnimationData* const picked = EngineUtils::RandomProbabilityObject(clips, index);
    return picked ? *picked : AnimationData();
}

bool UnitAnimation::HasAttacks(int weaponIndex, std::string_view operation) const {
    if (weaponIndex >= 0 && weaponIndex < std::ssize(Attacks)) return true;
    HVLogger::ErrorFmt("{}:: Weapon index out of bounds: unitId={}, weaponIndex={}", operation, m_unit->Id(),
                       weaponIndex);
    return false;
}

void UnitAnimation::PlayAttack(int weaponIndex, float multiplier, bool isMoving) {
    const bool wasCalm = !m_isBattleIdle;
    BeWary();
    if (wasCalm && !isMoving) PlayIdle();
    Attack(weaponIndex, multiplier, isMoving);
}

void UnitAnimation::Attack(int weaponIndex, float multiplier, bool isMoving) {
    int attackIndex = -1;
    if (HasAttacks(weaponIndex, "UnitAnimation.Shoot"))
        Blend(Pick(Attacks[weaponIndex], &attackIndex), multiplier);
    NotifyShot(weaponIndex, attackIndex, isMoving);
}

void UnitAnimation::NotifyShot(int weaponIndex, int attackIndex, bool isMoving) const {
    m_unit->EventExecutor().Execute(&IUnitAnimationShootable::ToShootAnimation, weaponIndex, attackIndex,
                                    isMoving);
}

void UnitAnimation::PlayRandomFirstAttack(float time) { CrossFadeInstantly(Pick(Attacks[0]), 1, time); }

void UnitAnimation::StopAttack(int weaponIndex) {
    if (!HasAttacks(weaponIndex, "UnitAnimation.StopAttack")) return;
    for (const AnimationProbability& clip : Attacks[weaponIndex])
        StopAnimationSmooth(clip.Value, AttackFadeOutLength);
}

void UnitAnimation::StopAllAttacks() {
    for (const AnimationPool& clips : Attacks) Stop(clips);
}

void UnitAnimation::HunterTargeting(IClientVictimable*) {
    if (StopAttackOnTargetChanged) StopAllAttacks();
}

void UnitAnimation::ToJump() {
    if (StopAttackOnJump) StopAllAttacks();
}

void UnitAnimation::PlayDie(ShellCategoryEnum) {
    PlayIdle();
    StopAllAttacks();
    StopAbilities();
    Stop(Push);
    Stop(Stunned);
    const AnimationData clip = Dies.empty() ? Die : Pick(Dies);
    CrossFadeInstantly(clip);
    VaryDeathSpeed(clip);
}

void UnitAnimation::VaryDeathSpeed(Clip clip) const {
    constexpr float SPEED_MINIMUM_MODIFIER = 0.7f, SPEED_MAXIMUM_MODIFIER = 1.3f;
    if (AnimationState* const state = GetAnimationState(clip))
        state->Speed = Random::Range(SPEED_MINIMUM_MODIFIER, SPEED_MAXIMUM_MODIFIER);
}

}  // namespace zarn::view
