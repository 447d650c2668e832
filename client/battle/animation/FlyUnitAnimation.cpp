/*
 * Plays the clips of a flyer so that its wings keep their beat from one clip to the next.
 * m_currentWingData names the clip that carries the beat; its phase, from 0 to 1, is read before a
 * change and given to the clip that follows. Sub-idles lie on a layer above and are led in by a
 * bridge clip and a routine. When the clip that carries the beat is over, OnLateUpdate goes back
 * to moving or idling.
 */
#include "client/battle/animation/FlyUnitAnimation.h"

#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/units/ClientUnit.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

void FlyUnitAnimation::Initiate(ClientUnit& unit) {
    constexpr int kSubIdleLayer = 1;
    UnitAnimation::Initiate(unit);
    TuneAnimations(SubIdles, WrapMode::Once, kSubIdleLayer);
    for (const auto& [clip, data] : WingData) TuneAnimation(data.PreAnimation, WrapMode::Once, kSubIdleLayer);
    // Flyers made together would otherwise beat their wings in unison.
    SetRandomTimeForAnimation(Idle);
    m_currentWingData = Idle;
}

WingAnimationData FlyUnitAnimation::WingDataOf(Clip clip) const {
    const auto found = WingData.find(clip.Value);
    return found == WingData.end() ? WingAnimationData() : found->second;
}

float FlyUnitAnimation::BeatOf(Clip clip) const {
    const int beats = WingDataOf(clip).PhaseCount;
    // A clip of 2 s with 4 beats gives 0.5 s. Without beats or without the clip it is 0, which
    // stands for no phase.
    return beats < 1 ? 0 : LengthOf(clip).value_or(0) / beats;
}

float FlyUnitAnimation::GetPhase() const {
    const float beat = BeatOf(m_currentWingData);
    // At 1.7 s with a beat of 0.5 s the phase is 0.2 / 0.5 = 0.4. A beat above 0 also means that
    // the clip has a length, and so a state to read.
    return beat > 0 ? std::fmod(GetAnimationState(m_currentWingData)->Time, beat) / beat : 0;
}

void FlyUnitAnimation::PlayWingClipSynced(Clip clip) {
    // Read before the fade and before m_currentWingData changes, while the old clip still tells
    // the phase. A phase of 0.4 and a beat of 0.8 s start the new clip at 0.32 s.
    const float time = GetPhase() * BeatOf(clip);
    CrossFade(clip);
    if (AnimationState* const state = GetAnimationState(clip)) state->Time = time;
    m_currentWingData = clip;
}

// The idle goes on below both clips, in step with them, and so keeps the beat.
void FlyUnitAnimation::PlayWingClipWithPreAnimation(Clip clip) {
    AnimationState* const bridge = GetAnimationState(WingDataOf(clip).PreAnimation);
    if (!bridge) return PlayWingClipSynced(clip);
    Animation().CrossFade(bridge->Name, CustomPreBlendFadeLength);
    // The whole bridge counts as one beat: at phase 0.4 it starts at 0.4 of its length.
    bridge->SetNormalizedTime(GetPhase());
    StartRoutine(PlayAfter(WingDataOf(clip).PreAnimation, clip));
}

// Takes copies, since the routine outlives the call that starts it.
Routine FlyUnitAnimation::PlayAfter(AnimationData bridge, AnimationData clip) {
    co_yield RoutineWait::Until([&] { return !IsPlaying(bridge); });
    Animation().CrossFade(clip.Value, CustomPreBlendFadeLength);
}

void FlyUnitAnimation::PlayIdle() {
    IsMoving = false;
    PlayWingClipSynced(CurrentIdle());
}

bool FlyUnitAnimation::CanPlaySubIdle() const {
    return UnitAnimation::CanPlaySubIdle() && !HasFlag(m_unit->States(), ClientUnitStates::Targeted);
}

void FlyUnitAnimation::PlaySubIdle() {
    // The phase for the bridge is then taken from the idle and not from an attack that came
    // before.
    m_currentWingData = Idle;
    if (const AnimationData clip = Pick(SubIdles)) PlayWingClipWithPreAnimation(clip);
}

void FlyUnitAnimation::StopSubIdles() {
    // Must precede the stops below. A bridge that is stopped looks finished to PlayAfter, which
    // would then start the sub-idle.
    StopAllRoutines();
    for (const AnimationProbability& subIdle : SubIdles) {
        Stop(WingDataOf(subIdle.Value).PreAnimation);
        Stop(subIdle.Value);
    }
}

void FlyUnitAnimation::PlayMove(bool rotate, UnitMoveEnum) {
    IsMoving = true;
    PlayWingClipSynced(Move);
    // A mere turn leaves sub-idles and attacks running.
    if (rotate) return;
    StopSubIdles();
    StopAllAttacks();
}

void FlyUnitAnimation::PlayAttack(int weaponIndex, float multiplier, bool) {
    BeWary();
    const AbstractClientWeapon* const weapon = weaponIndex == 0 ? m_unit->Weapon(0) : nullptr;
    const auto attack =
        std::ranges::find_if(Attacks[0], [this, phase = std::lrint(GetPhase() * 100)](const auto& one) {
            const auto [min, max] = WingDataOf(one.Value).AnimationPhase;
            return min <= phase && phase <= max;
        });
    if (!weapon || attack == Attacks[0].end()) return;

    // It fills one round of the weapon.
    const float round = std::max<int>(weapon->Prototype().RoundLen, 1) / TICKS_IN_SECOND;
    StopSubIdles();
    // A clip of 1 s in a round of 2 s gets 0.5 times the multiplier. The round is at least one
    // tick, so there is no division by zero.
    Blend(attack->Value, LengthOf(attack->Value).value_or(0) / round * multiplier);
    m_currentWingData = attack->Value;
}

// The wings must go on beating when a clip that lay over them is over.
void FlyUnitAnimation::OnLateUpdate() {
    UnitAnimation::OnLateUpdate();
    // A dead unit is left alone, or the wing clip would replace its death.
    if (!m_unit || !m_unit->IsExists() || m_unit->IsDead() || !Animation().IsEnabled()) return;
    if (!IsPlaying(m_currentWingData)) PlayWingClipSynced(IsMoving ? Move : CurrentIdle());
}

void FlyUnitAnimation::StopAttack(int weaponIndex) {
    // The check comes first because the index is used right after it.
    if (HasAttacks(weaponIndex, "UnitAnimation.StopAttack")) Stop(Attacks[weaponIndex]);
}

void FlyUnitAnimation::PlayDie(ShellCategoryEnum deathType) {
    // A bridge still waiting would otherwise lay its sub-idle over the death.
    StopSubIdles();
    UnitAnimation::PlayDie(deathType);
}

float FlyUnitAnimation::GetActiveAbilityDuration() const {
    LogUnsupported();
    return 0;
}

}  // namespace zarn::view
