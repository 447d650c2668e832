#pragma once

#include <string>
#include <vector>

#include "platform/scene/Component.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// Gives a control the names by which a mission's script hides it, locks it or points at it. One that is
/// hidden goes when it is next enabled.
class GUIBattleTutorialWidget final : public Component {
 public:
    /// The one of that name that can be seen; null for none.
    static GUIBattleTutorialWidget* Find(std::string_view name);
    /// That of a control which is known to have one.
    static GUIBattleTutorialWidget& Of(const Component& control);

    std::vector<std::string> Names;
    /// For a card that stands for a type: its id goes into the first name of the template.
    void NameAfter(int prototypeId);

    void UpdateVisibility();
    bool IsNotVisible() const { return m_notVisible; }
    bool IsNotInteractable() const { return m_nonInteractable; }
    /// Says whether it is locked, and if so shows the hint.
    bool ExplainLock() const;

    /// Also where the script has stopped the list's scrolling.
    void TryScrollToCenter() const;

    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    void OnEnabled() override;
    void UpdateInteractable();

    std::string m_pattern;
    /// Off for what the layouts show and hide themselves.
    bool m_enableUISwitcherControl = true;
    bool m_notVisible = false, m_nonInteractable = false;
    int m_hintStringId = 0;
};

}  // namespace zarn::view
