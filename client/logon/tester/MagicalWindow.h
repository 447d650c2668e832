#pragma once
#include "client/gui/elements/UIToggle.h"
#include "client/gui/windows/UniversalWindow.h"

namespace zarn::net {

/// How the tester leaves the window. The first makes the choices hold for this run and removes the stored
/// ones, the second stores them.
ENUM(UIMagicalWindowResult, ResetAndLoginOnce, SaveAndLogin, Cancel)

/// A page of the window. Each learns how the window was left, whether it was looked at or not.
class UIMagicalWindowPanelAbstract : public View {
 public:
    /// Shows what holds now; before the window is shown.
    virtual void Fill() = 0;
    virtual void OnClose(UIMagicalWindowResult) {}
};

/// Lets a tester choose servers, content and switches. Its tabs "Tab1", "Tab2" and so on show its panels in
/// their order.
class UIMagicalWindow final : public UIMainAbstractUniversalWindow {
 public:
    using UIElement::Show;
    void Show(std::function<void()> onCloseAction);
    /// As the button for cancelling does.
    void Close() override { OnClose(UIMagicalWindowResult::Cancel); }
    WindowTraits Traits() const override;

 private:
    void OnCreated() override;
    void OnTabChanged(UIToggle&, bool) { ShowChosenPanel(); }
    void ShowChosenPanel() const;
    void OnSaveClick() { OnClose(UIMagicalWindowResult::SaveAndLogin); }
    void OnResetClick() { OnClose(UIMagicalWindowResult::ResetAndLoginOnce); }
    void OnClose(UIMagicalWindowResult result);
    std::vector<UIMagicalWindowPanelAbstract*> Panels() const;

    Part<UIButton> m_save{this, "Save"}, m_reset{this, "Reset"}, m_cancel{this, "Close"};
    std::function<void()> m_onCloseAction;
};

}  // namespace zarn::net
