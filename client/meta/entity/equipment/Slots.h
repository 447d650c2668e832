#pragma once
#include "client/meta/entity/EntityInfoView.h"
#include "platform/ui/Canvas.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What the unit or hero wears, beside the model. Template "Entity/Slots".
class EntityInfoEquipmentSlotsView final : public EntityInfoHidableViewAbstract {
 public:
    TYPE_NAME("EntityInfoEquipmentSlotsView")
    Part<RectTransform> ItemsLocation{this, "Items"};

    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }
    /// Hidden, at the right.
    void RestoreTargetVisualState() const;

 protected:
    void OnCreated() override { m_startPositionX = RectOf(*this).AnchoredPosition().x; }

 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
    CanvasGroup& Group() const { return *Live(Object().GetComponent<CanvasGroup>()); }

    float m_startPositionX = 0;
};

/// Fills the slots, and lets the player choose one for the item that is to be put on.
void UseEquipmentSlots(Container& scene);

}  // namespace zarn::entity
