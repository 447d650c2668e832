#pragma once
#include "client/gui/elements/UIToggle.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view {

/// A developer's switch with the name of a race; no screen of the game has one. It comes up switched off.
/// Template "Hud/Viewer/RaceButton".
class UIBattleUnitRaceButton final : public View {
 public:
    void Initiate(RaceEnum race, std::function<void()> onClick);
    bool IsOn() const { return Toggle().IsToggled(); }
    RaceEnum Race() const { return m_race; }

 private:
    void OnCreated() override;
    void OnEnabled() override { Toggle().SetToggle(false); }
    UIToggle& Toggle() const { return *Object().GetComponent<UIToggle>(); }

    Part<TextLabel> m_textName{this, "Text"};
    RaceEnum m_race{};
    std::function<void()> m_onClick;
    NotCopied<Subscription> m_following;
};

}  // namespace zarn::view
