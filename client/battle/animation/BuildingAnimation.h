/*
 * Declares the commands by which a building's model is played, their usual implementation on named
 * clips, and two separate players for the construction site and the training place. The clips are
 * public data to be filled in before Initiate, which sets how they wrap and on which layer they
 * lie. After that, commands start clips, while the update and the change of visibility correct
 * them from the state of the building. A clip left empty is skipped or replaced by a simpler
 * change.
 */
#pragma once

#include "client/battle/animation/AbstractEntityAnimation.h"
#include "client/battle/entities/ComponentEvents.h"

namespace zarn::view {

/// When a building is shown at work.
ENUM(PlayAnimationWorkLoopCondition, Never, Always, HaveEnergy, UnitTraining, BeforeAttack)

class BuildingAbstractAnimation : public AbstractEntityAnimation {
 public:
    PlayAnimationWorkLoopCondition WorkLoopCondition{};

    // An override has to call this before it uses m_building.
    virtual void Initiate(ClientBuilding& building) { m_building = &building; }
    virtual void PlayBuild(float speedModifier) = 0;
    virtual void PlayIdle() = 0;
    virtual void PlayWorkLoop() = 0;
    virtual void PlayWorkEnd() = 0;
    virtual void PlayWorkCancel() = 0;
    virtual void PlayUpgrade(int upgradeIndex) = 0;
    virtual void PlayAttack(int weaponIndex) = 0;
    virtual void PlayDestroy(DestroyBuildingEnum destroyType) = 0;

 protected:
    // Null until Initiate, and not owned.
    ClientBuilding* m_building = nullptr;
};

class BuildingAnimation : public BuildingAbstractAnimation, public IBuildingVisable {
 public:
    AnimationData Build, Idle, WorkIn, WorkLoop, WorkEnd, UpgradeStart, BuildDestroy;
    std::vector<AnimationData> Upgrades;  // by the level that is left
    std::vector<AnimationData> Shoots;    // by weapon
    // Shots are added at half strength to whatever the building is doing, so they don't replace
    // its pose.
    AnimationBlendMode AttackBlendMode = AnimationBlendMode::Additive;
    float AttackBlendModifier = 0.5f;
    // The part of the clip of its building that is used.
    float MinAnimationNormalizedTime = 0, MaxAnimationNormalizedTime = 1;

    void Initiate(ClientBuilding& building) override;
    void PlayBuild(float speedModifier) override;
    void PlayIdle() override;
    void PlayWorkLoop() override;
    void PlayWorkEnd() override;
    void PlayWorkCancel() override;
    void PlayUpgrade(int upgradeIndex) override;
    void PlayAttack(int weaponIndex) override;
    void PlayDestroy(DestroyBuildingEnum destroyType) override;
    void VisibleChanged(ClientBuildingVisibleState visibleState, bool isCameraVisible) override;

 private:
    void OnUpdate() override;
    bool IsUpgrading() const;
    Routine WaitForAnimationUpgradeStart();
    void FollowProgress(Clip clip, float from, float to);

    // Outlives PlayUpgrade, because the routine and OnUpdate both look up the clip by it.
    int m_upgradeIndex = 0;
    // Whether work was last begun or ended, also when an upgrade hides the change.
    bool m_isWorking = false;
};

/// That of a construction site. While the player deploys his base it is quicker.
class BuildingGroundAnimation final : public AbstractEntityAnimation {
 public:
    AnimationData BuildStart, BuildStartFast, BuildWait, BuildLoop, BuildEnd, BuildEndFast, UpgradeEnd;

    void Initiate();
    // True for the variant in use alone, and false once the waiting clip has taken over.
    bool IsStarting() const { return IsPlaying(Start()); }
    void PlayBuildStart();
    void PlayBuildLoop();
    void PlayBuildEnd() { CrossFade(m_isFastAnimation ? BuildEndFast : BuildEnd); }
    void PlayUpgradeEnd() { CrossFade(UpgradeEnd); }

 private:
    Clip Start() const { return m_isFastAnimation ? BuildStartFast : BuildStart; }

    bool m_isFastAnimation = false;
};

/// Where a building shows the unit that it trains.
class BuildingTrainerEngine final : public AbstractEntityAnimation {
 public:
    static constexpr const char* kUnitAnchorName = "UnitAnchor";

    AnimationData ClipTrainingStart, ClipTrainingLoop, ClipTrainingEnd;

    void Initiate();
    Transform& UnitAnchor() const;
    void PlayTrainingStart();
    // Does nothing without a clip; the unit then sees to its own exit.
    void PlayTrainingEnd() { CrossFade(ClipTrainingEnd); }
    void Disable();
    /// The unit finds its own way out.
    bool IsUnitImplementsTrainingEnd() const { return !ClipTrainingEnd; }
};

}  // namespace zarn::view
