#include "client/battle/animation/TweenBuildingAnimation.h"

#include "client/art/Models.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/EventBuses.h"
#include "platform/motion/TransformTweens.h"

namespace zarn::view {

void TweenBuildingAnimation::Initiate(ClientBuilding& building) {
    BuildingAnimation::Initiate(building);
    Buses::Building.BuildingProcessStateChanged.Add(this, &TweenBuildingAnimation::OnProgress);
}

void TweenBuildingAnimation::PlayBuild(float) {
    StopAllAnimations();
    UpdateAnimation(Construction, 0);
    CatchUp();
}

void TweenBuildingAnimation::PlayIdle() {
    CatchUp();
    BuildingAnimation::PlayIdle();
}

void TweenBuildingAnimation::PlayWorkLoop() {
    CatchUp();
    BuildingAnimation::PlayWorkLoop();
}

void TweenBuildingAnimation::PlayUpgrade(int) {
    StopAllAnimations();
    CatchUp();
    m_building->InitializeVisualizatorsAfterUpgrading();
}

void TweenBuildingAnimation::PlayDestroy(DestroyBuildingEnum destroyType) {
    StopAllAnimations();
    Transform& root = *art::FindJoint(Object(), RootBone);
    const Vector3 buried(root.LocalPosition().x, DestroyDepth, root.LocalPosition().z);
    if (destroyType == DestroyBuildingEnum::SILENT) return root.SetLocalPosition(buried);
    MoveLocalTo(root, buried, DestroyTime, {.Ease = Ease::InCubic});
}

void TweenBuildingAnimation::VisibleChanged(ClientBuildingVisibleState, bool) { CatchUp(); }

void TweenBuildingAnimation::OnProgress(ClientBuilding& building) {
    if (&building == m_building) CatchUp();
}

void TweenBuildingAnimation::CatchUp() const {
    using enum ClientBuildingProcessState;
    const ClientBuilding& building = *m_building;
    if (building.IsDead() || !building.IsVisibleForUser()) return;
    Begin(Construction);
    UpdateAnimation(Construction, building.ProcessState() == Constructing ? building.Progress() : 1);

    const bool isUpgrading = building.ProcessState() == Upgrading;
    const float levels = building.UpgradeLevel() + (isUpgrading ? building.Progress() : 0);
    for (int level = 0; level < std::ssize(UpgradeAnimations); ++level) {
        if (level < building.UpgradeLevel() + isUpgrading) Begin(UpgradeAnimations[level]);
        UpdateAnimation(UpgradeAnimations[level], levels - level);
    }
}

void TweenBuildingAnimation::Begin(const ProgressAnimation& stage) const {
    for (const std::string& joint : stage.ActiveMeshes)
        art::FindJoint(Object(), joint)->Object().SetActive(true);
}

void TweenBuildingAnimation::UpdateAnimation(const ProgressAnimation& stage, float progress) const {
    for (const MovableBone& bone : stage.Bones) {
        art::FindJoint(Object(), bone.Joint)
            ->SetLocalPosition(Mix(bone.StartPosition, bone.EndPosition, std::clamp(progress, 0.0f, 1.0f)));
    }
}

void DwarfAltarBuildingAnimation::Initiate(ClientBuilding& building) {
    constexpr int kRotationLayer = 25;
    TweenBuildingAnimation::Initiate(building);
    TuneAnimation(RotationLoop, WrapMode::Once, kRotationLayer);
}

// A turn comes in every frame that it lasts; the clip is played to its end all the same.
void DwarfAltarBuildingAnimation::ToRotate(int, float) {
    if (IsPlaying(RotationLoop) || m_building->ProcessState() == ClientBuildingProcessState::Constructing)
        return;
    Blend(RotationLoop);
}

}  // namespace zarn::view
