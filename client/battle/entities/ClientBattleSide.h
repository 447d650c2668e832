#pragma once

#include <map>
#include <set>
#include <vector>

#include "client/gui/sides/ClientBattleAppearanceSettings.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/script/Script.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::inline battle {
enum class RaceEnum : int;
struct BattleSide;
struct BuildingLevelType;
struct BuildingType;
struct MineType;
struct ScrollType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

class ClientBattleSide;
class ClientBuilding;
class ClientUnit;
struct BattleSideFacts;

ENUM(BattleDeployMode, Off, On)

struct ClientBattleAlliance {
    int Id = 0;
    std::vector<ClientBattleSide*> Sides;

    std::string ToString() const { return fmt::format("ClientBattleAlliance{{id={}}}", Id); }
};

/// What a side has on the map and in its treasury, as far as the views have been told. What it needs of the
/// simulation's side it copies when it is made, before the logic runs.
class ClientBattleSide {
 public:
    struct Amount {
        int Value = 0;
        bool IsFromChest = false;
        friend bool operator==(Amount, Amount) = default;
    };
    struct Stance {
        BattleSideRelation Relation;
        BattleSideShareFog ShareFog;
    };

    ClientBattleSide(ClientBattleAlliance& alliance, const BattleSide& side, const BattleSideFacts& facts,
                     ClientBattleSideAppearance appearance, std::vector<Stance> stances);
    virtual ~ClientBattleSide();

    const int Id, SideIndex;
    const FactionEnum Faction;
    const bool IsPlayer, IsNeutralBot;
    const int TowerProtectRadius;  // logic units around a mana tower in which no enemy's scroll works
    ClientBattleAlliance& Alliance;
    const ClientBattleSideAppearance Appearance;
    const std::vector<Stance> Stances;  // towards every side, by its SideIndex
    const Map<int, Ref<UnitType>> UnitPrototypes;
    const Map<int, Ref<BuildingType>> BuildingPrototypes;
    const Map<int, Ref<MineType>> MinePrototypes;
    std::vector<RaceEnum> GetOwnRaces() const;
    /// As the simulation knows it; the answer waits for the end of its tick.
    bool HeroSummonedBefore(const UnitType& heroType) const;

    BattleDeployMode DeployMode{};
    ReactiveProperty<Amount> Gold, Lumber;
    int OldGoldValue = 0, OldLumberValue = 0;
    void SetGold(int gold, bool isFromChest);
    void SetLumber(int lumber, bool isFromChest);
    ReactiveProperty<int> Mana, ManaIncome, ManaMax, Food, FoodMax, Silver;
    ReactiveProperty<int> ScrollCooldownStartTick, ScrollCooldownEndTick;

    /// The living ones; those that scrolls use do not count.
    const std::vector<ClientUnit*>& Units() const { return m_units; }
    virtual void AddUnit(ClientUnit& unit);
    virtual void RemoveUnit(ClientUnit& unit);
    Event<> UnitsChanged;

    const std::vector<ClientBuilding*>& Buildings() const { return m_buildings; }
    virtual void AddBuilding(ClientBuilding& building);
    virtual void RemoveBuilding(ClientBuilding& building);
    virtual void UpgradeBuilding(ClientBuilding&, int /*prevUpgradeLevel*/) {}
    Event<> OnBuildingCountChanged;

    std::string ToString() const;

 private:
    std::vector<ClientUnit*> m_units;
    std::vector<ClientBuilding*> m_buildings;
};

}  // namespace zarn::view
