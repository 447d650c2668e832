#pragma once

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "core/tasks/Period.h"

namespace zarn::view {

/// The window behind the menu button, with the settings, the player's quests and the way to surrender. While
/// it is open the battle stands still, unless other people play in it or its end is only being played out.
/// Template "Hud/Settings/Window".
class UIBattleCoreSettingsView final : public UIDialog {
 private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Pause();
    void OnSurrenderClick();

    Part<DynamicTabLayout> m_tabLayout{this, "Tabs"};
    Part<UIButton> m_buttonClose{this, "Close"}, m_buttonBlurClose{this, "Outside"},
        m_buttonSurrender{this, "Surrender"};
    Period m_pause;
};

}  // namespace zarn::view
