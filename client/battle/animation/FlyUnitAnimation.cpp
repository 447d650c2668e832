#include "client/battle/animation/FlyUnitAnimation.h"

#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/units/ClientUnit.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

void FlyUnitAnimation::Initiate(ClientUnit& unit) {
    constexpr int kSubIdleLayer = 1;
    UnitAnimation::Initiate(unit);
    TuneAnimations(SubIdles, WrapMode::Once, kSubIdleLayer);
    for (const auto& [subIdle, clip] : PreAnimations) TuneAnimation(clip, WrapMode::Once, kSubIdleLayer);
    for (const WingAttack& attack : WingAttacks)
        TuneAnimation(attack.Value, WrapMode::Once, kAttackLayer, AttackBlendMode);
    SetRandomTimeForAnimation(Idle);
    m_currentWingData = Idle;
}

float FlyUnitAnimation::BeatOf(Clip clip) const {
    const auto beats = PhaseCounts.find(clip.Value);
    return beats == PhaseCounts.end() || beats->second < 1 ? 0 : LengthOf(clip).value_or(0) / beats->second;
}

float FlyUnitAnimation::WingPhase() const {
    const float beat = BeatOf(m_currentWingData);
    return beat > 0 ? std::fmod(GetAnimationState(m_currentWingData)->Time, beat) / beat : 0;
}

void FlyUnitAnimation::PlayWingClipSynced(Clip clip) {
    const float time = WingPhase() * BeatOf(clip);
    CrossFade(clip);
    if (AnimationState* const state = GetAnimationState(clip)) state->Time = time;
    m_currentWingData = clip;
}

void FlyUnitAnimation::PlayIdle() {
    IsMoving = false;
    PlayWingClipSynced(CurrentIdle());
}

bool FlyUnitAnimation::CanPlaySubIdle() const {
    return UnitAnimation::CanPlaySubIdle() && !HasFlag(m_unit->States(), ClientUnitStates::Targeted);
}

void FlyUnitAnimation::PlaySubIdle() {
    m_currentWingData = Idle;
    const AnimationData clip = Pick(SubIdles);
    const auto bridge = PreAnimations.find(clip.Value);
    AnimationState* const state = bridge == PreAnimations.end() ? nullptr : GetAnimationState(bridge->second);
    if (!state) return PlayWingClipSynced(clip);
    Animation().CrossFade(state->Name, CustomPreBlendFadeLength);
    state->SetNormalizedTime(WingPhase());
    Animation().CrossFadeQueued(clip.Value, CustomPreBlendFadeLength);
    m_currentWingData = clip;
}

void FlyUnitAnimation::PlayMove(bool rotate, UnitMoveEnum) {
    IsMoving = true;
    PlayWingClipSynced(Move);
    if (!rotate) StopAllAttacks();
}

void FlyUnitAnimation::PlayAttack(int weaponIndex, float multiplier, bool) {
    BeWary();
    const AbstractClientWeapon* const weapon = weaponIndex == 0 ? m_unit->Weapon(0) : nullptr;
    const long phase = std::lrint(WingPhase() * 100);
    const auto attack = std::ranges::find_if(WingAttacks, [phase](const WingAttack& one) {
        return one.PhaseMin <= phase && phase <= one.PhaseMax;
    });
    if (!weapon || attack == WingAttacks.end()) return;
    // It fills one round of the weapon.
    const float round = std::max<int>(weapon->Prototype().RoundLen, 1) / TICKS_IN_SECOND;
    Blend(attack->Value, LengthOf(attack->Value).value_or(0) / round * multiplier);
    m_currentWingData = attack->Value;
}

// The wings must go on beating when a clip that lay over them is over.
void FlyUnitAnimation::OnLateUpdate() {
    UnitAnimation::OnLateUpdate();
    if (!m_unit || !m_unit->IsExists() || m_unit->IsDead() || !Animation().IsEnabled()) return;
    if (!IsPlaying(m_currentWingData)) PlayWingClipSynced(IsMoving ? Move : CurrentIdle());
}

void FlyUnitAnimation::StopAttack(int weaponIndex) {
    if (HasAttacks(weaponIndex, "UnitAnimation.StopAttack") && weaponIndex == 0) StopAllAttacks();
}

void FlyUnitAnimation::StopAllAttacks() {
    for (const WingAttack& attack : WingAttacks) Stop(attack.Value);
}

}  // namespace zarn::view
