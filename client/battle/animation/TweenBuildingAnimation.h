#pragma once

#include "client/battle/animation/BuildingAnimation.h"

namespace zarn::view {

/// A joint, by its name, and its way during a stage of the work.
struct MovableBone {
    std::string Joint;
    Vector3 StartPosition{0}, EndPosition{0};
};

struct ProgressAnimation {
    std::vector<MovableBone> Bones;
    std::vector<std::string> ActiveMeshes;  // joints that are switched on when the stage begins, for good
};

/// A building whose parts slide into place as the work goes on, and which sinks into the ground at its end.
class TweenBuildingAnimation : public BuildingAnimation, public EventListener {
 public:
    ProgressAnimation Construction;
    std::vector<ProgressAnimation> UpgradeAnimations;  // by the level that is left
    std::string RootBone;
    float DestroyDepth = -1;
    Seconds DestroyTime{1};

    void Initiate(ClientBuilding& building) override;
    void PlayBuild(float speedModifier) override;
    void PlayIdle() override;
    void PlayWorkLoop() override;
    void PlayUpgrade(int upgradeIndex) override;
    void PlayDestroy(DestroyBuildingEnum destroyType) override;
    void VisibleChanged(ClientBuildingVisibleState visibleState, bool isCameraVisible) override;

 private:
    void OnProgress(ClientBuilding& building);
    /// Out of sight it stays as it was last seen.
    void CatchUp() const;
    void Begin(const ProgressAnimation& stage) const;
    void UpdateAnimation(const ProgressAnimation& stage, float progress) const;
};

/// Also plays a clip whenever its weapon turns.
class DwarfAltarBuildingAnimation final : public TweenBuildingAnimation, public IWeaponRotatable {
 public:
    AnimationData RotationLoop;

    void Initiate(ClientBuilding& building) override;
    void ToRotate(int weaponIndex, float angle) override;
};

}  // namespace zarn::view
