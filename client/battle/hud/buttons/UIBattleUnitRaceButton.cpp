#include "client/battle/hud/buttons/UIBattleUnitRaceButton.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleUnitRaceButton> kRaceButton;

}  // namespace

void UIBattleUnitRaceButton::OnCreated() {
    m_following = Toggle().OnToggleChanged.Subscribe([this](UIToggle&, bool) {
        if (m_onClick) m_onClick();
    });
}

void UIBattleUnitRaceButton::Initiate(RaceEnum race, std::function<void()> onClick) {
    m_textName->SetText(race >= RaceEnum::NEUTRAL && race <= RaceEnum::UNDEAD ? EnumText(race) : "?");
    m_race = race;
    m_onClick = std::move(onClick);
}

}  // namespace zarn::view
