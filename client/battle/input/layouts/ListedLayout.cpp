/*
 * Carries out a layout that is described by a list of HUD elements instead of code of its own.
 * Elements under Always appear without a check, while those under Switched must pass IsShown, both
 * on activation and whenever a switch changes. Activation and deactivation only add to the sets
 * they are given.
 */
#include "client/battle/input/layouts/ListedLayout.h"

#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/logic/BattleSides.h"

namespace zarn::view {

HudElements AskingPanels(HudElements others) {
    using enum HudElement;
    others.insert({MinimapRenderer, Indicators, DeviceIndicators, ObjectivesPanel});
    return others;
}

HudElements CommonPanels(HudElements others) {
    using enum HudElement;
    others.insert({ArmyGroup, HeroGroup, ObjectivesButton, MarkersButton});
    return AskingPanels(std::move(others));
}

bool ListedLayout::IsShown(HudElement element) const {
    return BattleHud().IsSwitchedOn(element) && (element != HudElement::MarkersButton || IsTeamBattle());
}

bool ListedLayout::CanBeCancelled() const {
    using enum HudElement;
    // A way out under Always counts without asking IsShown, just as OnActivate shows it unasked.
    return std::ranges::any_of(std::array{CancelButton, CancelPanel, CancelToggle}, [this](HudElement way) {
        return m_list.Always.contains(way) || (m_list.Switched.contains(way) && IsShown(way));
    });
}

void ListedLayout::OnActivate(HudElements& activateElements, const std::any&) {
    if (m_list.Handler) Gestures().SetActiveGestureHandler(m_list.Handler);
    activateElements.insert(m_list.Always.begin(), m_list.Always.end());
    for (const HudElement element : m_list.Switched) {
        if (IsShown(element)) activateElements.insert(element);
    }
    if (m_list.Message) BattleHud().SetInfoMessage(static_cast<int>(*m_list.Message));
}

void ListedLayout::OnDeactivate(HudElements& deactivateElements) {
    deactivateElements.insert(m_list.Always.begin(), m_list.Always.end());
    // Takes in switched elements without asking IsShown, since a switch may have changed after
    // activation and an element shown earlier must not be left behind.
    deactivateElements.insert(m_list.Switched.begin(), m_list.Switched.end());
}

void ListedLayout::OnUISwitcherChanged() {
    for (const HudElement element : m_list.Switched) BattleHud().SetShown(element, IsShown(element));
}

}  // namespace zarn::view
