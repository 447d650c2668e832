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
    UpdateAnimation(Construction, building.ProcessState() == Constructing ? building.Progress() : 1);
    const float levels =
        building.UpgradeLevel() + (building.ProcessState() == Upgrading ? building.Progress() : 0);
    for (int level = 0; level < std::ssize(UpgradeAnimations); ++level)
        UpdateAnimation(UpgradeAnimations[level], levels - level);
}

void TweenBuildingAnimation::UpdateAnimation(const ProgressAnimation& stage, float progress) const {
    for (const MovableBone& bone : stage) {
        art::FindJoint(Object(), bone.Joint)
            ->SetLocalPosition(Mix(bone.StartPosition, bone.EndPosition, std::clamp(progress, 0.0f, 1.0f)));
    }
}

}  // namespace zarn::view
