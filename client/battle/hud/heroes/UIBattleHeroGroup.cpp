#include "client/battle/hud/heroes/UIBattleHeroGroup.h"

#include "client/battle/heroes/BattleHeroes.h"
#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/battle/units/ClientUnit.h"
#include "client/data/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<UIBattleHeroGroup> kHeroGroup;

}  // namespace

void UIBattleHeroGroup::OnCreated() {
    m_heroSlots = Object().GetComponentsInChildren<UIBattleHeroSlot>(Inactive::Include);
    for (UIBattleHeroSlot* slot : m_heroSlots) slot->Hide();

    ClientHeroesController& heroes = HeroesController();
    heroes.HeroCreated.Add(this, &UIBattleHeroGroup::Initiate);
    heroes.SlotsAvailableChanged.Add(this, &UIBattleHeroGroup::UpdateSlotsAvailable);
    heroes.HeroSlotUpdated.Add(this, &UIBattleHeroGroup::UpdateSlot);
    heroes.ResurrectionTimeUpdated.Add(this, &UIBattleHeroGroup::SetResurrectTime);
    UISwitcher().ValuesChanged.Add(this, [this](const GUIBattleSwitcher& switcher) {
        for (UIBattleHeroSlot* slot : m_heroSlots)
            slot->SetHeroAbilityActive(switcher.PanelHeroesAbilities());
    });
}

UIBattleHeroSlot* UIBattleHeroGroup::SlotAt(int index, std::string_view operation) const {
    const auto slot = std::ranges::find(m_heroSlots, index, &UIBattleHeroSlot::Index);
    if (slot != m_heroSlots.end()) return *slot;
    HVLogger::Error(fmt::format("UIBattleHeroGroup.{}::Failed to find hero slot by Index", operation),
                    {{CEParamNameI::Index, index}});
    return nullptr;
}

UIBattleHeroSlot* UIBattleHeroGroup::SlotOf(const ClientUnit& hero) const {
    const auto slot = std::ranges::find(m_heroSlots, &hero.Prototype(), &UIBattleHeroSlot::Prototype);
    return slot == m_heroSlots.end() ? nullptr : *slot;
}

void UIBattleHeroGroup::Initiate(ClientUnit& hero) {
    if (UIBattleHeroSlot* const reserved = SlotOf(hero)) return reserved->Initiate(hero);
    const auto free = std::ranges::find_if(m_heroSlots, &UIBattleHeroSlot::IsEmpty);
    if (free != m_heroSlots.end()) return (*free)->Initiate(hero);
    HVLogger::Error("UIBattleHeroGroup.Initiate::Failed to find reserved or free hero slot",
                    {{CEParamNameI::PrototypeId, hero.Prototype().Id}});
}

void UIBattleHeroGroup::UpdateSlotsAvailable(int maxLevel) {
    for (int number = 0; UIBattleHeroSlot * slot : m_heroSlots) {
        if (!UISwitcher().PanelHeroesByIndex(++number)) continue;
        slot->Show();
        slot->UpdateSlotAvailable(maxLevel);
    }
}

void UIBattleHeroGroup::UpdateSlot(int heroSlot, const HeroSlot& now) {
    UIBattleHeroSlot* const slot = SlotAt(heroSlot, "UpdateSlot");
    if (!slot) return;
    if (now.Type) slot->Refresh(HeroesController().GetClientHero(*now.Type));
    slot->UpdateSlot(now);
}

void UIBattleHeroGroup::SetResurrectTime(int heroSlot, int startTick, int endTick) {
    if (const UIBattleHeroSlot* const slot = SlotAt(heroSlot, "SetResurrectTime"))
        slot->SetResurrectTime(startTick, endTick);
}

}  // namespace zarn::view
