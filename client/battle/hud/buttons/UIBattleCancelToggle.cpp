#include "client/battle/hud/buttons/UIBattleCancelToggle.h"

#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/gui/elements/UIToggle.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleCancelToggle> kCancelToggle;

}  // namespace

void UIBattleCancelToggle::OnCreated() {
    Object().GetComponent<UIToggle>()->OnSinglePressEvent.Add(
        this, [] { Dispatcher().ActivateLayoutBySelection(); });
}

void UIBattleCancelToggle::Show() {
    UIElement::Show();
    SetOn(false);
}

bool UIBattleCancelToggle::IsOn() const {
    return IsActive() && Object().GetComponent<UIToggle>()->IsToggled();
}

void UIBattleCancelToggle::SetOn(bool isOn) const { Object().GetComponent<UIToggle>()->SetIsToggled(isOn); }

}  // namespace zarn::view
