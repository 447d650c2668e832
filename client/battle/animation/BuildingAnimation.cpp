/*
 * Turns what a building does into clips. Construction and upgrades don't run on their own time:
 * OnUpdate sets their clip to the progress of the work, so a pause or a change of pace needs no
 * handling. The other clips are started by commands, and those for idle and work first bring a
 * rising clip to its end. An upgrade starts in two steps, with a routine that waits for the
 * opening clip, so commands that take over stop the routines first. The site of a construction and
 * the place of training have simpler players of their own. Initiate must come before the commands
 * in each of them.
 */
#include "client/battle/animation/BuildingAnimation.h"

#include "client/art/Models.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "core/parameters/ParamNames.h"

namespace zarn::view {

using enum WrapMode;

namespace {

/// No later clip moves what has risen, so it would stay as low as it was when it was last seen.
void FinishRising(BuildingAnimation& clips) {
    // Sample writes the pose at once, because the caller starts another clip right after this. A
    // clip that is absent or not playing is passed over.
    const auto finish = [&clips](const AnimationData& clip, float end) {
        if (!clip || !clips.Animation().IsPlaying(clip.Value)) return;
        clips.Animation().Find(clip.Value)->SetNormalizedTime(end);
        clips.Animation().Sample();
    };
    // Build ends at its own maximum, which may lie before the end of the clip, while upgrades use
    // the whole clip.
    finish(clips.Build, clips.MaxAnimationNormalizedTime);
    for (const AnimationData& clip : clips.Upgrades) finish(clip, 1);
}

}  // namespace

void BuildingAnimation::Initiate(ClientBuilding& building) {
    constexpr int kAttackLayer = 50;
    BuildingAbstractAnimation::Initiate(building);
    for (const AnimationData* clip : {&Build, &BuildDestroy}) TuneAnimation(*clip, ClampForever);
    for (const AnimationData* clip : {&Idle, &WorkLoop}) TuneAnimation(*clip, Loop);
    for (const AnimationData* clip : {&WorkIn, &WorkEnd, &UpgradeStart}) TuneAnimation(*clip, Once);
    for (Clip clip : Upgrades) TuneAnimation(clip, ClampForever);
    // Shots get a layer of their own, so a change between idle and work on layer 0 does not cut
    // them off.
    for (Clip clip : Shoots) TuneAnimation(clip, Once, kAttackLayer, AttackBlendMode);
}

void BuildingAnimation::PlayBuild(float speedModifier) {
    // With a clip of 4 s and a minimum of 0.25 it starts at second 1. An absent clip counts as
    // length 0 and is then ignored.
    CrossFadeInstantly(Build, speedModifier, LengthOf(Build).value_or(0) * MinAnimationNormalizedTime);
    Animation().Sample();
}

bool BuildingAnimation::IsUpgrading() const {
    return m_building->ProcessState() == ClientBuildingProcessState::Upgrading;
}

// What rises is as far as the work is, however many hands there are and however long they rest.
void BuildingAnimation::OnUpdate() {
    if (!m_building || !m_building->IsExists()) return;
    if (m_building->ProcessState() == ClientBuildingProcessState::Constructing) {
        FollowProgress(Build, MinAnimationNormalizedTime, MaxAnimationNormalizedTime);
    } else if (IsUpgrading() && m_upgradeIndex < std::ssize(Upgrades)) {
        FollowProgress(Upgrades[m_upgradeIndex], 0, 1);
    }
}

void BuildingAnimation::FollowProgress(Clip clip, float from, float to) {
    // While UpgradeStart still plays, the upgrade's clip does not, and progress waits until the
    // routine has started it.
    if (!IsPlaying(clip)) return;
    AnimationState& state = *GetAnimationState(clip);
    // Without its own speed the clip moves by progress alone. From 0.25 to 0.75 a progress of 0.4
    // gives 0.45.
    state.Speed = 0;
    state.SetNormalizedTime(Mix(from, to, m_building->Progress()));
}

void BuildingAnimation::PlayIdle() {
    // A routine still waiting for UpgradeStart would otherwise lay the upgrade's clip over the
    // idle.
    StopAllRoutines();
    FinishRising(*this);
    if (IsPlaying(Build)) CrossFadeInstantly(Idle);
    CrossFade(Idle);
}

void BuildingAnimation::PlayWorkLoop() {
    StopAllRoutines();
    FinishRising(*this);
    if (IsPlaying(WorkEnd)) Stop(Idle);
    // Work that resumes while WorkEnd plays skips the lead-in and goes straight to the loop.
    WorkIn && !IsPlaying(WorkEnd) ? CrossFadeMultiQueued(WorkIn, WorkLoop) : CrossFade(WorkLoop);
    m_isWorking = true;
}

// Work that an upgrade has paused may end meanwhile, and what is being added goes on rising.
void BuildingAnimation::PlayWorkEnd() {
    // Cleared even during an upgrade, since VisibleChanged later chooses between work and idle by
    // it.
    m_isWorking = false;
    if (!IsUpgrading()) WorkEnd ? CrossFadeMultiQueued(WorkEnd, Idle) : CrossFade(Idle);
}

void BuildingAnimation::PlayWorkCancel() {
    m_isWorking = false;
    if (!IsUpgrading()) CrossFade(Idle);
}

void BuildingAnimation::PlayUpgrade(int upgradeIndex) {
    if (upgradeIndex >= std::ssize(Upgrades)) {
        return HVLogger::Error(
            "BuildingAnimation.PlayUpgrade::Upgrades not contains animation for upgradeIndex",
            {{CEParamNameI::Index, upgradeIndex}});
    }
    StopAllRoutines();
    // Set before the routine starts, which reads it again when the opening clip is over.
    m_upgradeIndex = upgradeIndex;
    CrossFade(UpgradeStart);
    StartRoutine(WaitForAnimationUpgradeStart());
}

// Without an UpgradeStart clip the wait ends at once. If the routine is stopped during the wait,
// neither of the steps after it happens.
Routine BuildingAnimation::WaitForAnimationUpgradeStart() {
    while (IsPlaying(UpgradeStart)) co_yield RoutineWait::NextFrame();
    m_building->InitializeVisualizatorsAfterUpgrading();
    CrossFadeInstantly(Upgrades[m_upgradeIndex]);
}

void BuildingAnimation::PlayAttack(int weaponIndex) {
    if (weaponIndex < std::ssize(Shoots)) return Blend(Shoots[weaponIndex], AttackBlendModifier);
    HVLogger::Error("BuildingAnimation.PlayAttack::Shoots not contains animation for weaponIndex",
                    {{CEParamNameI::Index, weaponIndex}});
}

void BuildingAnimation::PlayDestroy(DestroyBuildingEnum destroyType) {
    StopAllRoutines();
    // A silent end begins at the last second of the clip, so the building is shown already
    // destroyed.
    destroyType == DestroyBuildingEnum::SILENT ? CrossFadeInstantly(BuildDestroy, 1, LengthOf(BuildDestroy))
                                               : CrossFade(BuildDestroy);
    HVLogger::DebugFmt("BuildingPlayDestroy::clip={}, animationEnabled={}, building={}, playedAnimations={}",
                       BuildDestroy ? BuildDestroy.Value : "null", Animation().IsEnabled(),
                       m_building->ToString(), GetPlayedAnimations(false));
}

void BuildingAnimation::VisibleChanged(ClientBuildingVisibleState visibleState, bool isCameraVisible) {
    if (visibleState != ClientBuildingVisibleState::Visible || !isCameraVisible) return;
    // The opening clip may have stood still out of sight while the upgrade ended. It is then
    // replaced without a fade.
    if (IsPlaying(UpgradeStart) && m_building->ProcessState() != ClientBuildingProcessState::Upgrading)
        Play(m_isWorking ? WorkLoop : Idle);
}

void BuildingGroundAnimation::Initiate() {
    // Start() and PlayBuildEnd choose their clips by this, so it is read once before anything
    // plays.
    m_isFastAnimation = Entities().OwnSide().DeployMode == BattleDeployMode::On;
    for (const AnimationData* clip : {&BuildStart, &BuildStartFast}) TuneAnimation(*clip, Once);
    for (const AnimationData* clip : {&BuildWait, &BuildLoop}) TuneAnimation(*clip, Loop);
    for (const AnimationData* clip : {&BuildEnd, &BuildEndFast, &UpgradeEnd})
        TuneAnimation(*clip, ClampForever);
}

void BuildingGroundAnimation::PlayBuildStart() {
    BuildWait ? CrossFadeMultiQueued(Start(), BuildWait) : CrossFade(Start());
}

void BuildingGroundAnimation::PlayBuildLoop() {
    // The waiting clip loops and would not end by itself.
    Stop(BuildWait);
    CrossFade(BuildLoop);
}

void BuildingTrainerEngine::Initiate() {
    TuneAnimation(ClipTrainingStart, Once);
    TuneAnimation(ClipTrainingLoop, Loop);
    TuneAnimation(ClipTrainingEnd, ClampForever);
}

Transform& BuildingTrainerEngine::UnitAnchor() const {
    Transform* const anchor = art::FindJoint(Object(), kUnitAnchorName);
    HVLogger::AssertIsNotNull(anchor);
    return *anchor;
}

void BuildingTrainerEngine::PlayTrainingStart() {
    UnitAnchor().Object().SetActive(true);
    // With just one of the two clips that one is played, and with neither nothing happens.
    ClipTrainingStart&& ClipTrainingLoop ? CrossFadeMultiQueued(ClipTrainingStart, ClipTrainingLoop)
                                         : Play(ClipTrainingStart ? ClipTrainingStart : ClipTrainingLoop);
}

void BuildingTrainerEngine::Disable() {
    StopAllAnimations();
    // Undoes the switch in PlayTrainingStart, so that what hangs from the anchor is hidden with
    // it.
    UnitAnchor().Object().SetActive(false);
}

}  // namespace zarn::view
