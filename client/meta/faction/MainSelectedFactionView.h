#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/frame/buttons/ButtonNotifications.h"
#include "platform/scene/NotCopied.h"

namespace zarn::faction {

/// For templates: gives the image on its object the sprite of an army, or the default one for none.
class FactionSpriteSelectionView final : public Component {
 public:
    void SwitchFaction(FactionEnum faction) const;
    void DataParts(DataFields& data);

 private:
    std::shared_ptr<const Sprite> m_lightSprite, m_darkSprite, m_defaultSprite;
};

/// The switch between the two armies. The icon of the chosen one stands in front, and glows.
class MainSelectedFactionView final : public UIElement {
 public:
    /// The badges on the two icons, for news of that army.
    Part<frame::UINotificationView> LightFactionNotificationView{this, "LightNews"},
        DarkFactionNotificationView{this, "DarkNews"};

    /// A press changes it at once, before the icons move.
    IReadOnlyReactiveProperty<FactionEnum>& DisplayFaction() const { return m_currentDisplayFaction; }
    bool IsToggleAnimationPlaying() const { return m_isToggleAnimationPlaying; }

    void Initialize(FactionEnum faction);
    void SetSwitchButtonEnabled(bool isEnabled) const { m_switchButton->SetEnabled(isEnabled); }
    void SetInteractiveFactionSwitcherButton(bool isInteractive) const;
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    void OnToggleButtonPressed();
    Task<> PlayToggleAsync();
    Task<> PlayIconTweensAsync();
    void PlayFactionVFX() const;
    bool IsDark() const { return m_currentDisplayFaction.Value() == FactionEnum::DARK; }
    RectTransform& ChosenIcon() const { return IsDark() ? *m_darkIcon : *m_lightIcon; }
    RectTransform& OtherIcon() const { return IsDark() ? *m_lightIcon : *m_darkIcon; }

    Part<UIButton> m_factionSwitcherButton{this, "Switch"};
    Part<Image> m_switchButton{this, "Arrows"};
    Part<RectTransform> m_lightIcon{this, "Light"}, m_darkIcon{this, "Dark"};
    Part<SceneObject> m_changeFactionVFX{this, "Flash"}, m_lightFactionVFX{this, "LightGlow"},
        m_darkFactionVFX{this, "DarkGlow"};
    Vector2 m_iconTargetVector{40, 0};  // where the other icon stands; the chosen one stands opposite
    Seconds m_animationDuration{0.2};
    float m_iconScaleOffset = 0.2f;
    bool m_isToggleAnimationPlaying = false;
    NotCopied<ReactiveProperty<FactionEnum>> m_currentDisplayFaction;
};

}  // namespace zarn::faction
