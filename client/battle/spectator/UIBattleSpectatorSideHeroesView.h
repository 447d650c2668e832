#pragma once

#include "client/battle/hud/heroes/UIBattleHeroSlot.h"

namespace zarn::view {

/// The slots of one side's heroes. They are hidden until it has a hero or an altar.
class UIBattleSpectatorSideHeroesView final : public UIElement {
 public:
    void Follow(const ClientBattleSide& side);

 private:
    /// A handler for an event of the heroes' model that heeds only this side.
    template <class... Arguments>
    void On(Event<int, Arguments...>& event, std::type_identity_t<std::function<void(Arguments...)>> handle);

    void OnHeroCreated(ClientUnit& hero);
    void UpdateSlot(int index);
    void UpdateHeroSlotsAvailable();
    UIBattleHeroSlot* SlotAt(int index) const;
    UIBattleHeroSlot* SlotOf(const ClientUnit& hero) const;

    const ClientBattleSide* m_side = nullptr;
    std::vector<UIBattleHeroSlot*> m_heroes;
};

}  // namespace zarn::view
