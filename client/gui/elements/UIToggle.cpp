#include "client/gui/elements/UIToggle.h"

#include "core/parameters/ParamNames.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {
namespace {

const TemplateClass<UIToggle> kUIToggle;
const TemplateClass<UIToggleGroup> kUIToggleGroup;
const TemplateClass<UIToggleEffector> kUIToggleEffector;
const TemplateClass<UIToggleVibroHandler> kUIToggleVibroHandler;

}  // namespace

void UIToggle::DataParts(DataFields& data) {
    UIButton::DataParts(data);
    data("IsToggled", m_isToggled);
    data("ToggleColor", ToggleColor);
    data("ToggleOnColor", ToggleOnColor);
    data("ToggleOffColor", ToggleOffColor);
}

void UIToggle::OnCreated() {
    if (ToggleGroup && !ToggleGroup->Has(*this)) ToggleGroup->RegisterToggle(*this);
}

void UIToggle::OnDestroyed() {
    if (ToggleGroup) ToggleGroup->ForgetDestroyed();
}

void UIToggle::OnCopied(const CopyMap& copies) {
    UIButton::OnCopied(copies);
    copies.Redirect(ToggleGroup);
}

void UIToggle::SetIsToggled(bool value) {
    if (std::exchange(m_isToggled, value) != value) ResetSettings();
}

void UIToggle::SetToggle(bool value, bool updateToggleGroup) {
    if (value == m_isToggled) return;
    if (updateToggleGroup && ToggleGroup) return ToggleGroup->SetToggle(*this, value);
    m_isToggled = value;
    ShowState(Look.FadeLength);
    OnToggleChanged.Raise(*this, value);
}

void UIToggle::SinglePressInvoke() {
    UIButton::SinglePressInvoke();
    if (!IsDestroyed()) SetToggle(!m_isToggled);
    if (!IsDestroyed()) ShowState(Look.FadeLength);
}

void UIToggle::ResetSettings() {
    UIButton::ResetSettings();
    ShowState(Seconds(0));
}

void UIToggle::ShowState(Seconds length) const {
    if (Graphic* mark = m_toggle ? m_toggle->GetComponent<Graphic>() : nullptr) {
        mark->CrossFade(m_isToggled ? ToggleOnColor : ToggleOffColor, length, FrameClock::Unscaled);
    } else if (Graphic* target = Target()) {
        target->CrossFade(m_isToggled ? ToggleColor : Look.OriginalColor, length, FrameClock::Unscaled);
    }
}

void UIToggleGroup::DataParts(DataFields& data) { data("AllowSwitchOff", AllowSwitchOff); }

std::vector<Live<UIToggle>>& UIToggleGroup::Members() const {
    if (m_toggles) return *m_toggles;
    m_toggles.emplace();
    for (UIToggle* toggle : Object().GetComponentsInChildren<UIToggle>(Inactive::Include)) {
        UIToggleGroup* nearest = FindAbove<UIToggleGroup>(toggle->GetTransform());
        if (nearest != this || toggle->ToggleGroup) continue;
        toggle->ToggleGroup = nearest;
        m_toggles->push_back(toggle);
    }
    return *m_toggles;
}

bool UIToggleGroup::Has(const UIToggle& toggle) const {
    return std::ranges::count(Toggles(), &toggle, &Live<UIToggle>::Get) > 0;
}

void UIToggleGroup::OnCreated() {
    ForgetDestroyed();
    const auto firstOn =
        std::ranges::find_if(Toggles(), [](const Live<UIToggle>& toggle) { return toggle->IsToggled(); });
    if (firstOn != Toggles().end()) {
        SetToggle(**firstOn, true);
    } else if (!AllowSwitchOff && !Toggles().empty()) {
        SetToggleWithIndex(0, true);
    }
}

void UIToggleGroup::SwitchOffAllBut(const UIToggle* kept) {
    for (const Live<UIToggle>& toggle : std::vector(Toggles())) {
        if (toggle && toggle != kept) toggle->SetToggle(false, false);
    }
}

void UIToggleGroup::SetToggle(UIToggle& toggle, bool value) {
    SwitchOffAllBut(&toggle);
    if (!value && !AllowSwitchOff) return;
    toggle.SetToggle(value, false);
    m_selectedToggle.SetValue(value ? &toggle : nullptr);
}

void UIToggleGroup::SetToggleWithIndex(int index, bool value) {
    HVLogger::Assert(index >= 0 && index < std::ssize(Toggles()));
    SetToggle(*Toggles()[index], value);
}

void UIToggleGroup::DeselectAll() {
    if (!AllowSwitchOff)
        return LogError("UIToggleGroup.DeselectAll::Can`t deselect all toggles then AllowSwithOff is false");
    SwitchOffAllBut(nullptr);
    m_selectedToggle.SetValue(nullptr);
}

void UIToggleGroup::RegisterToggle(UIToggle& toggle) {
    toggle.ToggleGroup = this;  // first, so that a first look below the group passes over it
    if (Has(toggle))
        return LogError("UIToggleGroup.RegisterToggle::Toggle allready registred in the ToggleGroup");
    Members().push_back(&toggle);
}

void UIToggleGroup::UnregisterToggle(UIToggle& toggle) {
    if (!Has(toggle))
        return LogError("UIToggleGroup.UnregisterToggle::Toggle not registred in the ToggleGroup");
    toggle.ToggleGroup = nullptr;
    std::erase(Members(), &toggle);
    if (m_selectedToggle.Value() == &toggle) m_selectedToggle.SetValue(nullptr);
}

void UIToggleGroup::ForgetDestroyed() {
    std::erase(Members(), nullptr);
    if (std::ranges::count(Toggles(), m_selectedToggle.Value(), &Live<UIToggle>::Get) == 0)
        m_selectedToggle.SetValue(nullptr);
}

void UIToggleGroup::ClearToggles() {
    ForgetDestroyed();
    while (!Toggles().empty()) UnregisterToggle(*Toggles().back());
}

void UIToggleGroup::LogError(const char* message) const {
    HVLogger::Error(message, {{CEParamNameS::SceneObjectName, Object().Name}});
}

void UIToggleEffector::DataParts(DataFields& data) {
    data("NormalColor", NormalColor);
    data("DisabledColor", DisabledColor);
}

void UIToggleEffector::OnCreated() {
    Live(Object().GetComponent<UIToggle>())->OnToggleChanged.Add(this, &UIToggleEffector::OnToggleChanged);
}

void UIToggleEffector::SetupToggleColors() const {
    const bool isOn = Live(Object().GetComponent<UIToggle>())->IsToggled();
    for (const char* name : {"Text", "Icon"}) {
        for (Graphic* graphic : PartsNamed<Graphic>(*this, name))
            graphic->Color = isOn ? NormalColor : DisabledColor;
    }
}

void UIToggleVibroHandler::DataParts(DataFields& data) {
    data("VibrationEnable", VibrationEnable);
    data("Vibro", VibroType);
}

void UIToggleVibroHandler::OnCreated() {
    Live(Object().GetComponent<Toggle>())->ValueChanged.Add(this, &UIToggleVibroHandler::Vibrate);
}

void UIToggleVibroHandler::Vibrate(bool value) {
    if (VibrationEnable && value) Vibro::Event(VibroType);
}

}  // namespace zarn
