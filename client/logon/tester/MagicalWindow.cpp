#include "client/logon/tester/MagicalWindow.h"

#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::net {
namespace {

const TemplateClass<UIMagicalWindow> kMagicalWindow;

}  // namespace

WindowTraits UIMagicalWindow::Traits() const {
    WindowTraits traits = UIMainAbstractUniversalWindow::Traits();
    traits.Location = LocationType::MagicalWindow;
    traits.Depth = GUIManagedWindowDepth::NetworkOrError;
    traits.DeactivateOtherWindows = traits.BlurBackground = true;
    return traits;
}

void UIMagicalWindow::OnCreated() {
    m_save->OnSinglePressEvent.Add(this, &UIMagicalWindow::OnSaveClick);
    m_reset->OnSinglePressEvent.Add(this, &UIMagicalWindow::OnResetClick);
    m_cancel->OnSinglePressEvent.Add(this, &UIMagicalWindow::Close);
    for (UIToggle* const tab : PartsNamed<UIToggle>(*this, "Tab"))
        tab->OnToggleChanged.Add(this, &UIMagicalWindow::OnTabChanged);
}

void UIMagicalWindow::Show(std::function<void()> onCloseAction) {
    m_onCloseAction = std::move(onCloseAction);
    for (UIMagicalWindowPanelAbstract* const panel : Panels()) HVSafeInvoke([panel] { panel->Fill(); });
    ShowWindow();
    PartsNamed<UIToggle>(*this, "Tab").at(0)->SetToggle(true);
    ShowChosenPanel();
}

void UIMagicalWindow::ShowChosenPanel() const {
    const std::vector<UIToggle*> tabs = PartsNamed<UIToggle>(*this, "Tab");
    const std::vector<UIMagicalWindowPanelAbstract*> panels = Panels();
    for (std::size_t i = 0; i < panels.size(); ++i) panels[i]->Object().SetActive(tabs.at(i)->IsToggled());
}

void UIMagicalWindow::OnClose(UIMagicalWindowResult result) {
    UIMainAbstractUniversalWindow::Close();
    for (UIMagicalWindowPanelAbstract* const panel : Panels()) HVSafeInvoke([&] { panel->OnClose(result); });
    HVSafeInvoke(std::exchange(m_onCloseAction, nullptr));
}

std::vector<UIMagicalWindowPanelAbstract*> UIMagicalWindow::Panels() const {
    return Object().GetComponentsInChildren<UIMagicalWindowPanelAbstract>(Inactive::Include);
}

}  // namespace zarn::net
