#pragma once

#include <map>

#include "client/battle/heroes/ClientHeroesController.h"

namespace zarn::view {

class ClientSpectatorSideHeroesData final : public SideHeroes {
 public:
    bool HasHeroPrototype(const UnitType& heroType) const { return SlotOf(heroType) != nullptr; }
    /// That one, or one above it that the altars allow.
    bool HasFreeHeroSlot(int heroSlot) const;

 private:
    friend class ClientSpectatorHeroesModel;
};

/// The heroes of all sides, for the panels of a spectator. Sides go by their ids, which every event names
/// first.
class ClientSpectatorHeroesModel {
 public:
    ClientSpectatorHeroesModel();

    const std::map<int, ClientSpectatorSideHeroesData>& HeroesDatasBySide() const {
        return m_heroesDatasBySide;
    }
    int MaxUpgradeLevel(int sideId) const { return m_heroesDatasBySide.at(sideId).MaxUpgradeLevel(); }
    ClientUnit* GetClientHero(int sideId, const UnitType& heroType) const {
        return m_heroesDatasBySide.at(sideId).GetClientHero(heroType);
    }

    void Create(int sideId, ClientUnit& hero);
    /// From whichever side has it.
    void Die(ClientUnit& hero);
    void CreateHeroAltar(int sideId, ClientBuilding& altar);
    void DestroyHeroAltar(int sideId, ClientBuilding& altar);
    void UpdateHeroSlot(int sideId, int index, const HeroSlot& slot);

    Event<int, ClientUnit&> HeroCreated, HeroDied;
    Event<int, int> HeroSlotUpdated;                    // with the slot's index
    Event<int, int, int, int> ResurrectionTimeUpdated;  // slot, first tick, last tick
    Event<int> HeroAltarCreated, HeroAltarUpgraded, HeroAltarDestroyed;

 private:
    std::optional<int> SideOf(const ClientUnit& hero) const;

    std::map<int, ClientSpectatorSideHeroesData> m_heroesDatasBySide;
};

}  // namespace zarn::view
