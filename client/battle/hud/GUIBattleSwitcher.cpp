#include "client/battle/hud/GUIBattleSwitcher.h"

#include "shared/script/commands/view/ScreenCommands.h"

namespace zarn::view {

void GUIBattleSwitcher::SetValues(const BattleUISwitcher& battleUISwitcher) {
    for (const Ref<BattleUISwitcherItem>& item : battleUISwitcher.Items) {
        const std::string name(item->Name.Str());
        SetVisible(name, item->Value);
        SetInteractableSafe(name, item->NotInteractable, item->HintStringId);
    }
    UIEvents = EventsImportant() ? ClientUIEventSwitchers::Important : ClientUIEventSwitchers::Common;
    ValuesChanged.RaiseGuarded("ValuesChanged", *this);
}

void GUIBattleSwitcher::Clear() {
    m_notVisibleItems.clear();
    m_nonInteractableItems.clear();
    ValuesChanged.RaiseGuarded("ValuesChanged", *this);
}

void GUIBattleSwitcher::SetVisible(const std::string& name, bool value) {
    if (value) {
        m_notVisibleItems.erase(name);
    } else {
        m_notVisibleItems.insert(name);
    }
}

void GUIBattleSwitcher::SetInteractableSafe(const std::string& name, bool nonInteractable, int hintStringId) {
    if (nonInteractable) {
        m_nonInteractableItems.try_emplace(name, hintStringId);
    } else {
        m_nonInteractableItems.erase(name);
    }
}

std::optional<int> GUIBattleSwitcher::GetNotInteractable(std::string_view name) const {
    const auto found = m_nonInteractableItems.find(name);
    return found == m_nonInteractableItems.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace zarn::view
