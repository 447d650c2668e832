#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Puts a building onto the map.
struct GAICommandBuilding : GAICommand {
    RECORD_CLASS(GAICommandBuilding)
    CONSTANTS(STATE_READY, STATE_CONSTRUCTING, STATE_PLAN)

    int TypeId{};
    std::int8_t Level{};  // 0 for the first
    int X{};              // its upper left cell
    int Y{};
    std::int16_t Angle{};  // degrees
    std::int8_t Base{};
    std::int8_t State{};
    bool Snail{};  // the nearest free place will do
    std::int8_t checkBase() const override { return Base; }
};

struct GAICommandBuildingNeutral : GAICommand {
    RECORD_CLASS(GAICommandBuildingNeutral)
    int TypeId{};
    int X{};  // its upper left cell
    int Y{};
    std::int16_t Angle{};  // degrees
};

/// Names the area in which the side may build.
struct GAICommandBuildingSetRestrict : GAICommand {
    RECORD_CLASS(GAICommandBuildingSetRestrict)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

/// Takes building types out of the player's list.
struct GAICommandBuildingHideFromList : GAICommand {
    RECORD_CLASS(GAICommandBuildingHideFromList)
    Array<int> TypeIds;
};

struct GAICommandBuildingBuy : GAICommand {
    RECORD_CLASS(GAICommandBuildingBuy)
    int BuType{};
    std::int16_t X{};  // its upper left cell
    std::int16_t Y{};
    std::int16_t Angle{};  // degrees
    bool Boosted{};        // out of the redeploy supply
};

// What happens to the picked buildings

struct GAICommandBuildingUpgrade : GAICommand {
    RECORD_CLASS(GAICommandBuildingUpgrade)
};

struct GAICommandBuildingUpgradeCancel : GAICommand {
    RECORD_CLASS(GAICommandBuildingUpgradeCancel)
};

struct GAICommandBuildingRemove : GAICommand {
    RECORD_CLASS(GAICommandBuildingRemove)
};

struct GAICommandEraseBuildings : GAICommand {
    RECORD_CLASS(GAICommandEraseBuildings)
};

// What bots build

/// Adds a building to the construction schedule of a bot base.
struct GAICommandConstruction : GAICommand {
    RECORD_CLASS(GAICommandConstruction)
    int TypeId{};
    std::int8_t Level{};  // 0 for the first
    int X{};              // its upper left cell
    int Y{};
    std::int16_t Angle{};  // degrees
    std::int8_t Base{};
    std::int8_t State{};  // 0: it is put up at once as well
    int Tick{};           // from which the schedule looks at it
    std::int8_t checkBase() const override { return Base; }
};

/// Sets the pace at which a bot base builds.
struct GAICommandConstructionSchedule : GAICommand {
    RECORD_CLASS(GAICommandConstructionSchedule)
    /// What ends the schedule: nothing, the loss of all buildings, or that of the headquarters.
    CONSTANTS(STATE_NONE, STATE_TOTAL, STATE_HQ)

    std::int8_t Base{};
    int Interval{};  // ticks; 0: it does not build, -1: at every tick
    std::int8_t State{};
    std::int8_t Tick{};  // 0: what is on the schedule is due from now on
    int DamageDelay{};   // ticks that it rests after the loss of a building
    std::int8_t checkBase() const override { return Base; }
};

/// Fills a rectangle with walls.
struct GAICommandWall : GAICommand {
    RECORD_CLASS(GAICommandWall)
    int TypeId{};
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Base{};
    std::int8_t checkBase() const override { return Base; }
};

}  // namespace zarn::inline script
