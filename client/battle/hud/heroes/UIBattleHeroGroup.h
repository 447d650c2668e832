#pragma once

#include "client/battle/hud/heroes/UIBattleHeroSlot.h"

namespace zarn::view {

struct HeroSlot;

/// The slots of the player's heroes. They appear with the first hero or altar. Template "Hud/Heroes/Group".
class UIBattleHeroGroup final : public UIElement {
 public:
    const std::vector<UIBattleHeroSlot*>& HeroSlots() const { return m_heroSlots; }
    /// The one that has opened the menu of heroes.
    Live<UIBattleHeroSlot> LastHeroSlot;

 private:
    void OnCreated() override;

    void Initiate(ClientUnit& hero);
    void UpdateSlotsAvailable(int maxLevel);
    void UpdateSlot(int heroSlot, const HeroSlot& now);
    void SetResurrectTime(int heroSlot, int startTick, int endTick);

    /// Null, and an error in the log, where there is none.
    UIBattleHeroSlot* SlotAt(int index, std::string_view operation) const;
    UIBattleHeroSlot* SlotOf(const ClientUnit& hero) const;

    std::vector<UIBattleHeroSlot*> m_heroSlots;
};

}  // namespace zarn::view
