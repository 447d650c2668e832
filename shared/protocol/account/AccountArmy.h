#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

// The parts of an account that tell of its army between battles. "New" things are marked until the player
// has looked at them.

namespace zarn::inline battle {
struct Battery;
struct BuildingLevelType;
struct ScrollType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn {

struct EquipmentLevelType;
struct UpgradeLevel;

struct AccountUnits : IObject {
    RECORD_CLASS(AccountUnits)
    Set<Ref<UpgradeLevel>> Units{Present};  // the upgrades that are done
    Set<Ref<UnitType>> NewUnits{Present};
    Set<Ref<UnitType>> PreviewUnits{Present};
    Set<Ref<UnitType>> NewPreviewUnits{Present};
    Set<Ref<UnitType>> OpenUnits{Present};
};

struct AccountBuildings : IObject {
    RECORD_CLASS(AccountBuildings)
    Set<Ref<UpgradeLevel>> Buildings{Present};  // the upgrades that are done
    Set<Ref<BuildingLevelType>> NewBuildings{Present};
    Set<Ref<BuildingLevelType>> OpenBuildings{Present};
};

struct AccountScrolls : IObject {
    RECORD_CLASS(AccountScrolls)
    Set<Ref<UpgradeLevel>> Scrolls{Present};  // the upgrades that are done
    Map<Ref<ScrollType>, int> ScrollAmount{Present};
    Map<Ref<ScrollType>, int> ScrollXp{Present};
    Set<Ref<ScrollType>> NewScroll{Present};
    Set<Ref<ScrollType>> OpenScrolls{Present};
};

/// The energy that heroes use up.
struct AccountHeroes : IObject {
    RECORD_CLASS(AccountHeroes)
    int Energy{};
    int EnergyMax{};
    int EnergyRegen{};
    DateTime RegenDt;
    Map<Ref<Battery>, int> Batteries;
};

struct AccountTalents : IObject {
    RECORD_CLASS(AccountTalents)
    List<int> FinishedElements{Present};

    AccountTalents() = default;
    explicit AccountTalents(List<int> finishedElements) : FinishedElements(std::move(finishedElements)) {}
};

struct AccountEquipment : IObject {
    RECORD_CLASS(AccountEquipment)
    Map<Ref<EquipmentLevelType>, int> Equipments{Present};  // in the storage
    Set<Ref<EquipmentLevelType>> NewEquipments{Present};
    /// What is worn, by the wearer's card type and id: one place for each slot, absent where it is empty.
    Map<CardTypeEnum, Map<int, List<Ref<EquipmentLevelType>>>> EquipmentsOnByTypeAndEntityId{Present};
};

}  // namespace zarn
