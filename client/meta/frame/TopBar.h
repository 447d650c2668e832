#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/frame/buttons/TopBarPieces.h"

namespace zarn::frame {

/// The back button and the selector each bring the bar with them.
FLAGS(MainSubSectionViewElements, None = 0, TopBar = 1, BackButton = 3, FactionSelector = 5, FullTopBar = 7)

/// The player's own avatar and name.
class ProfileMainScreenView final : public UIElement {
 public:
    Part<UIProfileView> Player{this, "Player"};
    /// They are hidden until there is a profile to open.
    Part<UIButton> OpenProfilePanelButton{this, "OpenProfile"}, OpenProfileAvatarButton{this, "OpenAvatar"};

    void SetBackgroundFaction(FactionEnum faction) const { m_backgroundPanel.SetColorByFaction(faction); }
    /// The block grows to make room for the panel.
    void SetPremiumPanel(bool isPremiumFeatureToggleEnabled) const;
    void DataParts(DataFields& data);

 private:
    UIFactionSpecificColor m_backgroundPanel{this, "Background"};
    Part<PremiumMainScreenView> m_premiumPanel{this, "Premium"};
    float m_widthWithoutPremium = 0, m_widthWithPremium = 0;
};

/// The strip that stays in its place from section to section. Features find their own views in it, with
/// Element.
class UIMainDefaultTopBar final : public UIElement {
 public:
    Part<ProfileMainScreenView> Profile{this, "Profile"};
    Part<UIButton> BackButton{this, "Back"};
    /// Where the offers hang the boosts that are running.
    Part<RectTransform> MainScreenBoostsPanelLocation{this, "Boosts"};

    template <class T>
    T& Element() const {
        return *Live(Object().GetComponentInChildren<T>(Inactive::Include));
    }

    /// Throws ArgumentOutOfRangeException for anything but the back button and the selector.
    void SetMainSubSectionViewElementsEnabled(MainSubSectionViewElements element, bool enabled) const;

    // The token brings them to their end at once.
    Task<> MoveUpAndHideWithFadeAsync(CancellationToken token);
    Task<> MoveDownAndShowWithFadeAsync(CancellationToken token);
    void DataParts(DataFields& data) { data("AnimationDuration", m_animationDuration); }

 private:
    Task<> Slide(float heights, float alpha, CancellationToken token);

    Part<SceneObject> m_factionSelector{this, "FactionSelector"};
    Seconds m_animationDuration{0.25};
};

}  // namespace zarn::frame
