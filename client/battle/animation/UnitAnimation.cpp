#include "client/battle/animation/UnitAnimation.h"

#include "client/battle/units/ClientUnit.h"
#include "core/time/TimeUtils.h"
#include "core/values/RandomChoice.h"

namespace zarn::view {

namespace {

constexpr int kAbilityLayer = 25, kAttackLayer = 50, kOverlayLayer = 100;
constexpr float SPEED_MINIMUM_MODIFIER = 0.7f, SPEED_MAXIMUM_MODIFIER = 1.3f;
constexpr float TICKS_IN_SECOND = 10;

AnimationData Pick(const AnimationPool& clips, int* index = nullptr) {
    const AnimationData* const picked = EngineUtils::RandomProbabilityObject(clips, index);
    return picked ? *picked : AnimationData();
}

}  // namespace

void UnitAbstractAnimation::Initiate(ClientUnit& unit) {
    m_unit = &unit;
    Animation().PlaysAutomatically = true;
}

void UnitAbstractAnimation::Destroy() {
    AbstractEntityAnimation::Destroy();
    m_unit = nullptr;
}

void UnitAnimation::Initiate(ClientUnit& unit) {
    using enum WrapMode;
    UnitAbstractAnimation::Initiate(unit);
    for (const AnimationData* clip : {&Training, &Birth, &JumpDown}) TuneAnimation(*clip, Once);
    for (const AnimationData* clip : {&BattleIdle, &Idle, &Move}) TuneAnimation(*clip, Loop);
    for (const AnimationData* clip : {&JumpUp, &Die}) TuneAnimation(*clip, ClampForever);
    for (const AnimationData* clip : {&ActiveAbility, &PassiveAbility})
        TuneAnimation(*clip, Default, kAbilityLayer);
    for (const AnimationData* clip : {&Push, &Stunned}) TuneAnimation(*clip, Loop, kOverlayLayer);
    TuneAnimation(Work, Once, kAbilityLayer);
    TuneAnimations(SubIdles, Once);
    TuneAnimations(Dies, ClampForever);
    for (const AnimationPool& clips : Attacks) TuneAnimations(clips, Once, kAttackLayer, AttackBlendMode);

    m_isBattleIdle = false;
    m_nextIdleDelay = Random::Range(IdleDelayMin, IdleDelayMax);
    m_subIdleTime = TimeUtils::GetMilliTicks() + m_nextIdleDelay;
    AnimationOnEnable();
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
    return !m_unit->IsStunned() && !m_unit->IsInSpecialMode() && IsPlaying(Idle);
}

void UnitAnimation::PlayIdle() {
    IsMoving = false;
    CrossFade(m_isBattleIdle && BattleIdle ? BattleIdle : Idle);
}

void UnitAnimation::PlaySubIdle() { CrossFadeMultiQueued(Pick(SubIdles), Idle); }

void UnitAnimation::PlayMove(bool rotate, UnitMoveEnum) {
    AnimationOnEnable();
    IsMoving = true;
    if (StopAttackOnMove && !rotate) StopAllAttacks();
    Stop(Work);
    CrossFade(Move);
}

void UnitAnimation::PlayModeChange() {
    if (!HasSpecialMode)
        return HVLogger::Error("Unit use incorrect UnitAnimation component",
                               {{CEParamNameS::Unit, m_unit->ToString()}});
    PlayIdle();
    Blend(ActiveAbility);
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

void UnitAnimation::BeWary() {
    m_battleIdleTime = TimeUtils::GetMilliTicks();
    m_isBattleIdle = true;
}

void UnitAnimation::PlayAbility(ClientAbilityType type, int duration, float startTime) {
    BeWary();
    const bool isWork = type != ClientAbilityType::ActiveAbility && type != ClientAbilityType::PassiveAbility;
    if (isWork && Work) PlayIdle();
    Clip clip = isWork ? Work : type == ClientAbilityType::ActiveAbility ? ActiveAbility : PassiveAbility;
    if (const std::optional<float> length = LengthOf(clip))
        Blend(clip, duration > 0 ? *length / (duration / TICKS_IN_SECOND) : 1, startTime);
}

void UnitAnimation::StopAbilities() {
    for (const AnimationData* clip : {&ActiveAbility, &PassiveAbility, &Work}) Stop(*clip);
}

const AnimationPool* UnitAnimation::AttacksOf(int weaponIndex, std::string_view operation) const {
    if (weaponIndex >= 0 && weaponIndex < std::ssize(Attacks)) return &Attacks[weaponIndex];
    HVLogger::ErrorFmt("UnitAnimation.{}:: Weapon index out of bounds: unitId={}, weaponIndex={}", operation,
                       m_unit->Id(), weaponIndex);
    return nullptr;
}

void UnitAnimation::PlayAttack(int weaponIndex, float multiplier, bool isMoving) {
    const bool wasCalm = !m_isBattleIdle;
    BeWary();
    if (wasCalm && !isMoving) PlayIdle();

    int attackIndex = -1;
    if (const AnimationPool* const clips = AttacksOf(weaponIndex, "Shoot"))
        Blend(Pick(*clips, &attackIndex), multiplier);
    m_unit->EventExecutor().Execute(&IUnitAnimationShootable::ToShootAnimation, weaponIndex, attackIndex,
                                    isMoving);
}

void UnitAnimation::PlayRandomFirstAttack(float time) { CrossFadeInstantly(Pick(Attacks[0]), 1, time); }

void UnitAnimation::StopAttack(int weaponIndex) {
    const AnimationPool* const clips = AttacksOf(weaponIndex, "StopAttack");
    if (!clips) return;
    for (const AnimationProbability& clip : *clips) StopAnimationSmooth(clip.Value, AttackFadeOutLength);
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
    if (AnimationState* const state = GetAnimationState(clip))
        state->Speed = Random::Range(SPEED_MINIMUM_MODIFIER, SPEED_MAXIMUM_MODIFIER);
}

}  // namespace zarn::view
