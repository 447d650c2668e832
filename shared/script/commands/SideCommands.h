#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Coordinate;
}

namespace zarn::inline script {

struct GAIBuildingLevelSet;

struct GAICommandGold : GAICommand {
    RECORD_CLASS(GAICommandGold)
    int Gold{};
    int Lumber{};
    int Mana{};
    int HeroEnergy{};  // known to peers, without effect
};

// The picked objects

struct GAICommandRepair : GAICommand {
    RECORD_CLASS(GAICommandRepair)
};

struct GAICommandRepairCancel : GAICommand {
    RECORD_CLASS(GAICommandRepairCancel)
};

struct GAICommandHealth : GAICommand {
    RECORD_CLASS(GAICommandHealth)
    std::int8_t Health{};  // percent
};

struct GAICommandDamageReduce : GAICommand {
    RECORD_CLASS(GAICommandDamageReduce)
    Array<int> Values;  // percent, by WeaponDamageTypeEnum
};

// How fast things go

struct GAICommandRepairAcceleration : GAICommand {
    RECORD_CLASS(GAICommandRepairAcceleration)
    int Value{};  // percent of the time that is saved
};

struct GAICommandTrainAcceleration : GAICommand {
    RECORD_CLASS(GAICommandTrainAcceleration)
    /// X is a unit type, or below 0 a building type; Y the percentage of the time that is saved.
    Array<Ref<Coordinate>> Values;
};

// Boosts and scrolls

struct GAICommandBoostAdd : GAICommand {
    RECORD_CLASS(GAICommandBoostAdd)
    int BoostId{};
    int Count = 1;
    std::int8_t Activate{};  // not 0: one is used at once
};

struct GAICommandScroll : GAICommand {
    RECORD_CLASS(GAICommandScroll)
    CONSTANTS(ACTIVATE_NONE, ACTIVATE_ANYWAY, ACTIVATE_MANA_AND_COOLDOWN_VALIDATION)

    int ScrollId{};
    int Count = 1;
    std::int8_t Activate{};  // whether one is cast at once
    int X{};                 // logic units
    int Y{};
};

/// Casts a scroll that the side has.
struct GAICommandSpendScroll : GAICommand {
    RECORD_CLASS(GAICommandSpendScroll)
    int ScrollId{};
    int X{};
    int Y{};
};

// What the side may have

struct GAICommandSetEntitiesAvailability : GAICommand {
    RECORD_CLASS(GAICommandSetEntitiesAvailability)
    List<int> UnitTypes;
    List<int> BuildingTypes;
    List<Ref<GAIBuildingLevelSet>> BuildingLevelTypes;
    List<int> ScrollTypes;
    bool Available{};

    zarn::EntityAvailableEnum EntityAvailableEnum() const {
        return Available ? zarn::EntityAvailableEnum::AVAILABLE
                         : zarn::EntityAvailableEnum::NOT_AVAILABLE_AT_ALL;
    }
};

struct GAICommandSetUnitsHiringEnabled : GAICommand {
    RECORD_CLASS(GAICommandSetUnitsHiringEnabled)
    bool HiringEnabled{};
    int HiringType{};  // 0: in buildings
};

}  // namespace zarn::inline script
