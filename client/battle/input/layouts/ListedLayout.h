#pragma once
#include <optional>

#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/layouts/UIBattleAbstractLayout.h"
#include "client/gui/elements/UIElement.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::view {

class AbstractGestureHandler;

/// All that most layouts consist of.
struct LayoutList {
    std::string_view Name;
    GUIBattleLayoutType Type;
    GUIBattleLayoutStyles Styles{};
    /// Without one the gestures stay with whoever has them.
    AbstractGestureHandler* Handler = nullptr;
    /// Each is shown while the mission's switch for it is on.
    HudElements Switched{};
    HudElements Always{};
    /// The question to the player, for InfoMessage.
    std::optional<LocalizationStringIds> Message{};
};

/// A layout that does what its list says. Overrides call the base.
class ListedLayout : public UIBattleAbstractLayout {
 public:
    explicit ListedLayout(LayoutList list) : m_list(std::move(list)) {}

    std::string_view Name() const final { return m_list.Name; }
    GUIBattleLayoutType LayoutType() const final { return m_list.Type; }
    GUIBattleLayoutStyles Styles() const final { return m_list.Styles; }

    void OnActivate(HudElements& activateElements, const std::any& argument) override;
    void OnDeactivate(HudElements& deactivateElements) override;
    void OnUISwitcherChanged() override;
    bool CanBeCancelled() const override;
    bool IsAsking() const final { return m_list.Message.has_value(); }

 protected:
    /// For one of those that are switched.
    virtual bool IsShown(HudElement element) const;

 private:
    LayoutList m_list;
};

/// What every ordinary view has, and the others.
HudElements CommonPanels(HudElements others);
/// What is left of them while the player is asked for something, and the others.
HudElements AskingPanels(HudElements others);

}  // namespace zarn::view
