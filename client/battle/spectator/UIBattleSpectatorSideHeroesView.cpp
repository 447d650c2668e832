#include "client/battle/spectator/UIBattleSpectatorSideHeroesView.h"

#include "client/battle/entities/ClientBattleSide.h"
#include "client/battle/heroes/BattleHeroes.h"
#include "client/battle/units/ClientUnit.h"
#include "client/data/ParamNames.h"
#include "client/layout/ManualLayout.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

using HeroesView = UIBattleSpectatorSideHeroesView;

const TemplateClass<HeroesView> kHeroesView;

}  // namespace

template <class... Arguments>
void HeroesView::On(Event<int, Arguments...>& event,
                    std::type_identity_t<std::function<void(Arguments...)>> handle) {
    event.Add(this, [this, handle](int sideId, Arguments... arguments) {
        if (sideId == m_side->Id) handle(arguments...);
    });
}

void HeroesView::Follow(const ClientBattleSide& side) {
    m_side = &side;
    m_heroes = Object().GetComponentsInChildren<UIBattleHeroSlot>(Inactive::Include);
    Hide();

    ClientSpectatorHeroesModel& model = *SpectatorHeroesModel();
    On(model.HeroCreated, [this](ClientUnit& hero) { OnHeroCreated(hero); });
    On(model.HeroDied, [this](ClientUnit&) { UpdateHeroSlotsAvailable(); });
    for (auto* altarEvent : {&model.HeroAltarCreated, &model.HeroAltarUpgraded, &model.HeroAltarDestroyed})
        On(*altarEvent, [this] { UpdateHeroSlotsAvailable(); });
    On(model.HeroSlotUpdated, [this](int index) { UpdateSlot(index); });
    On(model.ResurrectionTimeUpdated, [this](int index, int startTick, int endTick) {
        if (const UIBattleHeroSlot* slot = SlotAt(index)) slot->SetResurrectTime(startTick, endTick);
    });

    // What the first tick has brought was there before anybody listened.
    const ClientSpectatorSideHeroesData& heroes = model.HeroesDatasBySide().at(side.Id);
    if (heroes.OccupiedSlots() > 0 || heroes.MaxUpgradeLevel() >= 0) UpdateHeroSlotsAvailable();
    for (const UIBattleHeroSlot* slot : m_heroes) UpdateSlot(slot->Index);
}

void HeroesView::OnHeroCreated(ClientUnit& hero) {
    const auto free = std::ranges::find_if(m_heroes, &UIBattleHeroSlot::IsEmpty);
    UIBattleHeroSlot* const slot = SlotOf(hero) ? SlotOf(hero) : free != m_heroes.end() ? *free : nullptr;
    if (!slot)
        return HVLogger::Error("Failed to find reserved or free hero slot",
                               {{CEParamNameI::PrototypeId, hero.Prototype().Id}});
    UpdateHeroSlotsAvailable();
    slot->Initiate(hero);
    slot->SetHeroAbilityActive(true);
}

void HeroesView::UpdateSlot(int index) {
    UIBattleHeroSlot* const slot = SlotAt(index);
    if (!slot) return;
    const ClientSpectatorSideHeroesData& heroes = SpectatorHeroesModel()->HeroesDatasBySide().at(m_side->Id);
    const HeroSlot& now = heroes.HeroSlots().at(index);
    if (now.Type) {
        slot->Refresh(heroes.GetClientHero(*now.Type));
        slot->SetHeroAbilityActive(true);
    }
    slot->UpdateSlot(now, m_side);
}

void HeroesView::UpdateHeroSlotsAvailable() {
    Show();
    for (UIBattleHeroSlot* slot : m_heroes)
        slot->UpdateSlotAvailable(SpectatorHeroesModel()->MaxUpgradeLevel(m_side->Id));
    RecalculateLayoutsAround(Object());
}

UIBattleHeroSlot* HeroesView::SlotAt(int index) const {
    const auto slot = std::ranges::find(m_heroes, index, &UIBattleHeroSlot::Index);
    if (slot != m_heroes.end()) return *slot;
    HVLogger::Error("Failed to find hero slot by Index", {{CEParamNameI::Index, index}});
    return nullptr;
}

UIBattleHeroSlot* HeroesView::SlotOf(const ClientUnit& hero) const {
    const auto slot = std::ranges::find(m_heroes, &hero.Prototype(), &UIBattleHeroSlot::Prototype);
    return slot == m_heroes.end() ? nullptr : *slot;
}

}  // namespace zarn::view
