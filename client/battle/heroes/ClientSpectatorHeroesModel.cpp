#include "client/battle/heroes/ClientSpectatorHeroesModel.h"

#include "client/battle/entities/BattleEntities.h"

namespace zarn::view {

bool ClientSpectatorSideHeroesData::HasFreeHeroSlot(int heroSlot) const {
    using enum HeroSlotStateEnum;
    for (int index = heroSlot; index <= std::min(MaxUpgradeLevel(), kSlotCount - 1); ++index) {
        const HeroSlot& slot = m_heroSlots[index];
        if (slot.State == EMPTY || slot.State == DEAD || !IsOccupied(slot)) return true;
    }
    return false;
}

ClientSpectatorHeroesModel::ClientSpectatorHeroesModel() {
    for (const auto& [id, side] : Entities().Sides) m_heroesDatasBySide.try_emplace(id);
}

void ClientSpectatorHeroesModel::Create(int sideId, ClientUnit& hero) {
    m_heroesDatasBySide.at(sideId).m_heroes.push_back(&hero);
    HeroCreated.Raise(sideId, hero);
}

void ClientSpectatorHeroesModel::Die(ClientUnit& hero) {
    const std::optional<int> sideId = SideOf(hero);
    if (!sideId) return;
    std::erase(m_heroesDatasBySide.at(*sideId).m_heroes, &hero);
    HeroDied.Raise(*sideId, hero);
}

void ClientSpectatorHeroesModel::CreateHeroAltar(int sideId, ClientBuilding& altar) {
    std::vector<ClientBuilding*>& altars = m_heroesDatasBySide.at(sideId).m_heroAltars;
    if (!std::ranges::count(altars, &altar)) altars.push_back(&altar);
    HeroAltarCreated.Raise(sideId);
}

void ClientSpectatorHeroesModel::DestroyHeroAltar(int sideId, ClientBuilding& altar) {
    std::erase(m_heroesDatasBySide.at(sideId).m_heroAltars, &altar);
    HeroAltarDestroyed.Raise(sideId);
}

void ClientSpectatorHeroesModel::UpdateHeroSlot(int sideId, int index, const HeroSlot& slot) {
    m_heroesDatasBySide.at(sideId).m_heroSlots.at(index) = slot;
    HeroSlotUpdated.Raise(sideId, index);
}

std::optional<int> ClientSpectatorHeroesModel::SideOf(const ClientUnit& hero) const {
    for (const auto& [sideId, side] : m_heroesDatasBySide) {
        if (std::ranges::count(side.Heroes(), &hero)) return sideId;
    }
    return std::nullopt;
}

}  // namespace zarn::view
