#pragma once

#include "client/battle/hud/UIBattleHelper.h"
#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/texts/Localization.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

class GUIBattleTutorialWidget;

/// A price, of which what the player lacks turns red. Template "Hud/Parts/Cost".
class UIBattleCost final : public View {
 public:
    void Show(int amount, bool isLacking) const;

 private:
    Part<TextLabel> m_amount{this, "Amount"};
};

/// Something that a menu offers: its picture, its name and its price. Template "Hud/Menus/Card". A locked
/// card still gets presses, so that it can say why.
class UIBattleCard : public UIElement {
 protected:
    /// In every frame.
    virtual void Refresh() = 0;
    virtual void OnClick() = 0;

    void Present(int prototypeId, StringId name, StringId description, const Text& modelName);
    /// Gives what the player lacks of it.
    ResourceLack ShowCost(int gold, int lumber, std::optional<int> food = {}) const;
    /// Nothing for 0.
    void ShowCount(int count) const;
    void SetAvailable(bool isAvailable) const;

    void OnCreated() override;
    void OnUpdate() override { Refresh(); }

 private:
    Part<TextLabel> m_textName{this, "Name"}, m_textCount{this, "Count"};
    Part<Image> m_icon{this, "Portrait"};
    Part<UIBattleCost> m_gold{this, "Gold"}, m_lumber{this, "Lumber"};
    OptionalPart<UIBattleCost> m_food{this, "Food"};
    StringId m_description{0};
};

/// What can be ordered now comes first in a menu, then it goes by the order of the rules.
template <class Type>
void SortOffers(std::vector<const Type*>& types, const auto& isAvailable) {
    std::ranges::stable_sort(types, {},
                             [&](const Type* type) { return std::pair(!isAvailable(*type), type->Order); });
}

}  // namespace zarn::view
