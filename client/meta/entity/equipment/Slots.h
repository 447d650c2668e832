#pragma once
#include "client/meta/entity/EntityInfoView.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What the unit or hero wears, beside the model. Template "Entity/Slots".
class EntityInfoEquipmentSlotsView final : public EntityInfoSlidingViewAbstract {
 public:
    EntityInfoEquipmentSlotsView() : EntityInfoSlidingViewAbstract(212, 82) {}

    Part<RectTransform> ItemsLocation{this, "Items"};
};

/// Fills the slots, and lets the player choose one for the item that is to be put on.
void UseEquipmentSlots(Container& scene);

}  // namespace zarn::entity
