#pragma once

#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/gui/elements/UIElement.h"

namespace zarn::view {

class UIBattleSelectorItemEntity;

/// A few things of which the player picks one. It closes when the last is no longer to be had.
class UIBattleItemSelector final : public UIElement {
 public:
    void Initiate(const std::vector<ElementData>& elements);

 private:
    void OnLateUpdate() override;

    std::vector<Live<UIBattleSelectorItemEntity>> m_elements;
};

}  // namespace zarn::view
