#include "client/battle/hud/menus/UIBattleCard.h"

#include "client/battle/hud/GUIBattleTutorialWidget.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {
const TemplateClass<UIBattleCost> kCost;
}

void UIBattleCost::Show(int amount, bool isLacking) const {
    static const Color normal = ThemeValue<Color>("Text"), lacking = ThemeValue<Color>("Bad");
    m_amount->SetText(std::to_string(amount));
    m_amount->Color = isLacking ? lacking : normal;
}

void UIBattleCard::OnCreated() {
    UIButton& button = *Object().GetComponent<UIButton>();
    button.OnSinglePressEvent.Add(this, [this] {
        if (!GUIBattleTutorialWidget::Of(*this).ExplainLock()) OnClick();
    });
    ExplainWhenHeld(button, [this] {
        return RichHintData{.TitleText = m_textName->GetText(), .DescriptionText = Localized(m_description)};
    });
}

void UIBattleCard::Present(int prototypeId, StringId name, StringId description, const Text& modelName) {
    m_description = description;
    m_textName->SetText(Localized(name));
    m_icon->Sprite = IconOf(modelName);
    GUIBattleTutorialWidget::Of(*this).NameAfter(prototypeId);
    Refresh();
}

ResourceLack UIBattleCard::ShowCost(int gold, int lumber, std::optional<int> food) const {
    const ResourceLack lack = ResourceLack::For(gold, lumber, food);
    m_gold->Show(gold, lack.Gold);
    m_lumber->Show(lumber, lack.Lumber);
    if (food) m_food->Show(*food, lack.Food);
    return lack;
}

void UIBattleCard::ShowCount(int count) const {
    m_textCount->GetTransform().Parent()->Object().SetActive(count > 0);
    m_textCount->SetText(std::to_string(count));
}

void UIBattleCard::SetAvailable(bool isAvailable) const {
    const bool isInteractive = isAvailable && !GUIBattleTutorialWidget::Of(*this).IsNotInteractable();
    Object().GetComponent<UIButton>()->SetInteractive(isInteractive);
    m_icon->Grey = isInteractive ? std::nullopt : std::optional(Color{0.7f, 0.7f, 0.7f});
}

}  // namespace zarn::view
