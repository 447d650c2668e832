#pragma once

#include "client/battle/entities/ClientBattleSide.h"

namespace zarn::inline battle {
struct BoostType;
}

namespace zarn::view {

ENUM(CollectionChangeState, Add, Remove)

struct ClientBuildingLevelTypeInfo {
    const BuildingLevelType* LevelPrototype;
    const BuildingType* Prototype;
    int Level;
};

struct ClientScroll {
    const ScrollType* Type = nullptr;
    int Count = 0;
};

/// How many buildings the player may still put down again for nothing.
class BuildingRedeployInfo {
 public:
    int AllAmount() const { return m_allAmount; }
    void SetAllAmount(int amount);

    int GetCount(const BuildingType& prototype) const;
    void SetCount(const BuildingType& prototype, int count);
    /// Whether another one may follow.
    bool DecrementCount(const BuildingType& prototype);
    Event<const BuildingType&> OnCountChanged;

 private:
    int m_allAmount = 0;
    std::map<const BuildingType*, int> m_counts;
};

/// The player's side, with the indexes that menus and hints ask many times a frame.
class ClientBattleSideOwn final : public ClientBattleSide {
 public:
    static constexpr int kNoLimit = -1;

    ClientBattleSideOwn(ClientBattleAlliance& alliance, const BattleSide& side, const BattleSideFacts& facts,
                        ClientBattleSideAppearance appearance, std::vector<Stance> stances);

    const int HeadquarterRadius, ConstructionRadius, RepairDelay;
    /// Per cent that a talent takes off the growth of the price of buildings.
    const int NextBuildingDiscount;
    int BuildingLimitationsConstrYards = kNoLimit, BuildingLimitationsBarracks = kNoLimit,
        BuildingLimitationsFactories = kNoLimit;
    BuildingRedeployInfo BuildingRedeploy;

    /// By the normalized ids of their types. What the script has given counts too.
    const std::map<int, ClientScroll>& Scrolls() const { return m_scrolls; }
    void SetScrollCount(const ScrollType& type, int count);
    Event<> ScrollsChanged;

    /// Every level of every type, by its id.
    const Map<int, ClientBuildingLevelTypeInfo>& BuildingPrototypesMap() const {
        return m_buildingPrototypesMap;
    }
    /// Those that have reached a level, by its normalized id.
    const std::map<int, std::vector<ClientBuilding*>>& BuildingsByLevelPrototype() const {
        return m_buildingsByLevelPrototype;
    }
    const std::vector<ClientBuilding*>& Headquarters() const { return m_headquarters; }
    /// The first of those with the highest level; null without any.
    ClientBuilding* SeniorHeadquarter() const;
    Event<ClientBuilding&, CollectionChangeState> OnBuildingListChanged;

    /// Only types of which somebody lives.
    const std::map<const UnitType*, std::set<ClientUnit*>>& AvailableUnitPrototypes() const {
        return m_availableUnitPrototypes;
    }
    Event<> OnAvailableUnitPrototypesChanged;

    const std::vector<ClientBuilding*>& TrainedSuperWeapons() const { return m_trainedSuperWeapons; }
    /// Those that have the power to fire.
    int SuperWeaponReadyCount() const;
    void AddTrainedSuperWeapon(ClientBuilding& building);
    void RemoveTrainedSuperWeapon(ClientBuilding& building);
    Event<ClientBuilding&, CollectionChangeState> OnTrainedSuperWeaponsChanged;

    /// How often it may still be used; kNoLimit until that is told.
    int GetBoostActivationAmount(const BoostType& type) const;
    void SetBoostActivationAmount(const BoostType& type, int amount);
    bool IsEnabledBoost(const BoostType& type) const;
    Event<const BoostType&, bool> OnBoostEnableChanged;
    const BoostType* ActiveBoostType = nullptr;  // the one that the player has chosen
    /// Per cent that boosts last longer.
    int BoostBonus() const { return m_boostBonus; }
    void SetBoostBonus(int percent);
    Event<> OnBoostBonusChanged;

    void AddUnit(ClientUnit& unit) override;
    void RemoveUnit(ClientUnit& unit) override;
    void AddBuilding(ClientBuilding& building) override;
    void RemoveBuilding(ClientBuilding& building) override;
    void UpgradeBuilding(ClientBuilding& building, int prevUpgradeLevel) override;

 private:
    void Register(ClientBuilding& building, int level);
    void Unregister(ClientBuilding& building, int level);

    Map<int, ClientBuildingLevelTypeInfo> m_buildingPrototypesMap;
    std::map<int, std::vector<ClientBuilding*>> m_buildingsByLevelPrototype;
    std::vector<ClientBuilding*> m_headquarters, m_trainedSuperWeapons;
    std::map<int, int> m_boostActivationAmounts;  // by the id of the type
    int m_boostBonus = 0;
    std::map<int, ClientScroll> m_scrolls;
    std::map<const UnitType*, std::set<ClientUnit*>> m_availableUnitPrototypes;
};

}  // namespace zarn::view
