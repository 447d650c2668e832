#pragma once
#include "client/data/army/stats/ArmyEntity.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/entity/EntityInfoView.h"

namespace zarn::entity {

/// The icon of something that the entity can do. A tap tells more.
class EntityInfoFeatureItemView final : public UIElement {
 public:
    void Fill(const ArmyFeatureHint& hint, OnHintBuildDelegate explain) const;
    void DataParts(DataFields& data) { data("Frames", m_frames); }

 private:
    using Frames = Map<ArmyFeatureHintType, std::shared_ptr<const Sprite>>;

    Part<Image> m_icon{this, "Icon"}, m_frame{this, "Frame"};
    Frames m_frames;
};

/// Their row at the left, which slides out of the way.
class EntityInfoFeaturesPanelView final : public EntityInfoSlidingViewAbstract {
 public:
    EntityInfoFeaturesPanelView() : EntityInfoSlidingViewAbstract(-190, -60) {}

    Part<RectTransform> ItemsLocation{this, "Items"};
};

}  // namespace zarn::entity
