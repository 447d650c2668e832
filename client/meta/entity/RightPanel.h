#pragma once
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/entity/EntityInfoView.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What is told of the entity, in the tabs of EntityInfoTab. It slides in from the right.
class ArmyEntityInfoScreenRightPanelView final : public EntityInfoHidableViewAbstract {
 public:
    TYPE_NAME("ArmyEntityInfoScreenRightPanelView")
    Part<DynamicTabLayout> Tabs{this, "Tabs"};
    /// On the tab of the equipment, while some of it is new.
    Part<SceneObject> NotificationObject{this, "NewItems"};
    /// For an entity of which only the first tab is shown.
    Part<SceneObject> BackgroundSingleTab{this, "SingleTab"}, BackgroundOfTabs{this, "Back"};

    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }
    /// Hidden, at the right.
    void RestoreTargetVisualState() const;
    void DataParts(DataFields& data) { data("FadeAnimationDuration", m_fadeAnimationDuration); }

 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
    CanvasGroup& Group() const { return *Live(Object().GetComponent<CanvasGroup>()); }

    Seconds m_fadeAnimationDuration{0.2};
};

void UseRightPanel(Container& scene);

}  // namespace zarn::entity
