#include "client/battle/hud/heroes/UIBattleItemSelector.h"

#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/FillRow.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

class UIBattleSelectorItemEntity final : public UIElement {
 public:
    void Initiate(const ElementData& elementData) {
        m_elementData = elementData;
        m_name->SetText(elementData.Name);
        m_icon->Sprite = elementData.Sprite;
    }

 private:
    void OnCreated() override {
        Object().GetComponent<UIButton>()->OnSinglePressEvent.Add(
            this, [this] { HVSafeInvoke(m_elementData.Select); });
    }
    void OnUpdate() override { SetActive(m_elementData.IsAvailable()); }

    Part<Image> m_icon{this, "Portrait"};
    Part<TextLabel> m_name{this, "Name"};
    ElementData m_elementData;
};

namespace {

const TemplateClass<UIBattleSelectorItemEntity> kItemEntity;
const TemplateClass<UIBattleItemSelector> kItemSelector;

}  // namespace

void UIBattleItemSelector::Initiate(const std::vector<ElementData>& elements) {
    FillRow("Hud/Heroes/SelectorItem", elements, m_elements, GetTransform(),
            [](const ElementData& element, auto& item) { item.Initiate(element); });
}

void UIBattleItemSelector::OnLateUpdate() {
    if (std::ranges::none_of(m_elements, [](const auto& item) { return item->IsActive(); }))
        Dispatcher().ActivateLayoutBySelection();
}

}  // namespace zarn::view
