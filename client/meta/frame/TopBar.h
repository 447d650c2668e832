#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Switches.h"

namespace zarn::frame {

/// The back button and the selector each bring the bar with them.
FLAGS(MainSubSectionViewElements, None = 0, TopBar = 1, BackButton = 3, FactionSelector = 5, FullTopBar = 7)

/// The player's own avatar and name.
class ProfileMainScreenView final : public UIElement {
 public:
    TYPE_NAME("ProfileMainScreenView")
    Part<UIProfileView> Player{this, "Player"};

    void SetBackgroundFaction(FactionEnum faction) const { m_backgroundPanel.SetColorByFaction(faction); }
    void DataParts(DataFields& data) { data("Background", m_backgroundPanel); }

 private:
    UIFactionSpecificColor m_backgroundPanel{this, "Background"};
};

/// The strip that stays in its place from section to section. Features find their own views in it, with
/// Element.
class UIMainDefaultTopBar final : public UIElement {
 public:
    TYPE_NAME("UIMainDefaultTopBar")
    Part<ProfileMainScreenView> Profile{this, "Profile"};
    Part<UIButton> BackButton{this, "Back"};

    template <class T>
    T& Element() const {
        return *Live(Object().GetComponentInChildren<T>(Inactive::Include));
    }

    /// Throws ArgumentOutOfRangeException for anything but the back button and the selector.
    void SetMainSubSectionViewElementsEnabled(MainSubSectionViewElements element, bool enabled) const;

    // The token brings them to their end at once.
    Task<> MoveUpAndHideWithFadeAsync(CancellationToken token);
    Task<> MoveDownAndShowWithFadeAsync(CancellationToken token);

 private:
    Task<> Slide(float heights, float alpha, CancellationToken token);

    Part<SceneObject> m_factionSelector{this, "FactionSelector"};
};
using IUIMainDefaultTopBar = UIMainDefaultTopBar;

}  // namespace zarn::frame
