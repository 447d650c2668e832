#pragma once

#include <string>
#include <vector>

#include "client/battle/entities/ComponentEvents.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// What a building's model brings along: where its bars and marks go, and what smokes or burns while it
/// stands idle and while it works.
class BuildingTemplateSettings final : public AbstractBuildingComponent,
                                       public IBuildingWorkable,
                                       public IBuildingWorkPausable,
                                       public IBuildingDying,
                                       public IBuildingIdle,
                                       public IBuildingUpgradable {
 public:
    static constexpr float DEFAULT_BAR_OFFSET = 1.8f;

    bool DisableScuffolding = false;
    float SelectionScale = 3.5f, BarScale = 1;
    std::vector<float> BarOffsets;  // by level
    Live<const SceneObject> TrainerEngineTemplate;

    void DataParts(DataFields& data);

    /// Where marks go: the joint of that name, or else the building itself.
    const Transform& MarkAnchor() const;
    float BarOffset() const;
    Vector3 WorldHealthBarPosition() const { return GetTransform().Position() + kUp * BarOffset(); }

    void ToWorkStart() override;
    void ToWorkEnd() override;
    void ToWorkCancel() override { ToWorkEnd(); }
    void ToWorkPause() override;
    void ToWorkResume() override;
    void ToIdle() override { Show(Loop::Idle); }
    /// For a plan, or a building that is being placed.
    void ToGhostIdle();
    void ToUpgradeStart() override { Show(Loop::None); }
    void ToDeath(DestroyBuildingEnum) override;

 private:
    enum class Loop { None, Idle, Work };

    void OnCreated() override { Show(Loop::None); }
    void OnCopied(const CopyMap& copies) override;
    /// Fog and the edge of the screen hide all of it together with the model.
    void Show(Loop loop) const;

    std::vector<Live<SceneObject>> m_idleLoopObjects, m_workLoopObjects;
    bool m_dontDisableIdleObjectsOnWork = false;
    bool m_isWorked = false;  // also while the work is paused
};

/// Takes away what makes no sense on a building that falls.
class BuildingElementsDeactivator final : public AbstractBuildingComponent, public IBuildingDying {
 public:
    std::vector<std::string> DeactivateOnDeath;  // joints

    void ToDeath(DestroyBuildingEnum) override;
};

/// Shows the parts of a model that belong to a level, and hides those of the others.
class ClientBuildingUpgradeLevelTransformer final : public Component {
 public:
    /// For each level its joints. What none of them names is always there.
    std::vector<std::vector<std::string>> Upgrades;

    bool HasUpgrade(int level) const { return level >= 0 && level < std::ssize(Upgrades); }
    /// Throws for a level that the model does not have.
    void ToSetLevel(int level, bool disablePrev);
};

/// Shows that level, if the model has it.
void UpgradeBuilding(const Transform& building, int upgradeLevelNew);

}  // namespace zarn::view
