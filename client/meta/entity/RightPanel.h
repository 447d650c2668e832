#pragma once
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/info/StatRows.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What is told of the entity, in the tabs of EntityInfoTab. It slides in from the right.
class ArmyEntityInfoScreenRightPanelView final : public EntityInfoSlidingViewAbstract {
 public:
    ArmyEntityInfoScreenRightPanelView() : EntityInfoSlidingViewAbstract(439, -30) {}

    Part<DynamicTabLayout> Tabs{this, "Tabs"};
    /// On the tab of the equipment, while some of it is new.
    Part<SceneObject> NotificationObject{this, "NewItems"};
    /// An entity of which only the first tab is shown has another one.
    Part<SceneObject> BackgroundOfTabs{this, "Back"};
    Part<EntityInfoStatsTabView> StatsTab{this, "StatsTab"};

    void DataParts(DataFields& data) { data("FadeAnimationDuration", FadeAnimationDuration); }
};

void UseRightPanel(Container& scene);

}  // namespace zarn::entity
