#pragma once

#include <typeindex>

#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/battle/hud/UIBattleStatistics.h"
#include "client/gui/elements/UIElement.h"

namespace zarn::view {

enum class HudElement : int;
class UIBattleInfoMessage;
class UIBattleMinimapRenderer;

/// The root of the HUD, template "Hud/Battle". It is there for as long as the battle's entities are.
class UIBattleContext final : public View {
 public:
    /// It is Hud() from now on, before any of its widgets is created.
    void Construct();
    /// Hides all that the layouts show.
    void Initiate();

    GUIBattleSwitcher UISwitcher;
    UIBattleStatistics Statistics;

    /// The first of that class, shown or not: `Hud().Widget<UIInfoTimer>()`. Throws where there is none.
    template <std::derived_from<Component> T>
    T& Widget() {
        Live<Component>& known = m_widgets[typeid(T)];
        if (!known) known = Object().GetComponentInChildren<T>(Inactive::Include);
        return static_cast<T&>(*known);
    }
    /// The element that the template calls so; null where it has none.
    UIElement* Find(HudElement element);

    UIBattleMinimapRenderer& MinimapRenderer();
    /// The banners of the layouts, of a tutorial and of a mission's script.
    UIBattleInfoMessage& InfoMessage() const;
    UIBattleInfoMessage& TutorialMessage() const;
    UIBattleInfoMessage& DialogMessage() const;

    /// The parents of what hangs over the battlefield. They cover the screen and lie below the panels.
    RectTransform& DynamicRoot() const { return *m_dynamicRoot; }
    RectTransform& UnitContextRoot() const { return *m_unitContextRoot; }
    RectTransform& BuildingContextRoot() const { return *m_buildingContextRoot; }

    /// Keeps pointers from the panels and from the battlefield.
    void SetMiddleRaycastBlockerActive(bool value) const { m_blocker->SetActive(value); }

 private:
    void OnCreated() override;

    std::map<std::type_index, Live<Component>> m_widgets;
    std::map<HudElement, Live<UIElement>> m_elements;
    Part<UIElement> m_infoMessage{this, "InfoMessage"}, m_tutorialMessage{this, "TutorialMessage"},
        m_dialogMessage{this, "DialogMessage"};
    Part<RectTransform> m_dynamicRoot{this, "DynamicRoot"}, m_unitContextRoot{this, "UnitContextRoot"};
    Part<RectTransform> m_buildingContextRoot{this, "BuildingContextRoot"};
    Part<SceneObject> m_panels{this, "Panels"}, m_blocker{this, "MiddleBlocker"};
    Part<SceneObject> m_battleElementsRoot{this, "BattleElements"},
        m_spectatorElementsRoot{this, "SpectatorElements"};
};

/// Throws NullReferenceException while no battle is shown.
UIBattleContext& Hud();
/// In the battle that settings offer for it. It counts for nothing.
bool IsFrameRateMeasured();

/// Puts the HUD of a battle on the screen, and takes it away when it ends. A replay that is rewound gets a
/// new one.
class UIBattle {
 public:
    UIBattle();
    ~UIBattle();

 private:
    struct Followers;

    Live<UIBattleContext> m_context;
    std::unique_ptr<Followers> m_followers;
};

}  // namespace zarn::view
