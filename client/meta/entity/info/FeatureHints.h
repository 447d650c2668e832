#pragma once
#include "client/app/data/army/stats/ArmyEntity.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/entity/EntityInfoView.h"

namespace zarn::entity {

/// The icon of something that the entity can do. A tap tells more.
class EntityInfoFeatureItemView final : public UIElement {
 public:
    TYPE_NAME("EntityInfoFeatureItemView")
    void Fill(const ArmyFeatureHint& hint, OnHintBuildDelegate explain) const;
    void DataParts(DataFields& data) { data("Frames", m_frames); }

 private:
    using Frames = Map<ArmyFeatureHintType, std::shared_ptr<const Sprite>>;

    Part<Image> m_icon{this, "Icon"}, m_frame{this, "Frame"};
    Frames m_frames;
};

/// Their row at the left, which slides out of the way.
class EntityInfoFeaturesPanelView final : public EntityInfoHidableViewAbstract {
 public:
    TYPE_NAME("EntityInfoFeaturesPanelView")
    Part<RectTransform> ItemsLocation{this, "Items"};

    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }
    /// Away, at the left.
    void RestoreTargetVisualState() const;

 private:
    void OnCreated() override;
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
    CanvasGroup& Group() const { return *Live(Object().GetComponent<CanvasGroup>()); }

    float m_startPositionX = 0;
};

}  // namespace zarn::entity
