#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Puts a building onto the map.
struct GAICommandBuilding : SideCommand {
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
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Scenery: closes the cells of a building that only the view knows.
struct GAICommandBuildingNeutral : SideCommand {
    RECORD_CLASS(GAICommandBuildingNeutral)
    int TypeId{};
    int X{};  // its upper left cell
    int Y{};
    std::int16_t Angle{};  // degrees

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Fills a rectangle with walls.
struct GAICommandWall : SideCommand {
    RECORD_CLASS(GAICommandWall)
    int TypeId{};
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Base{};

    std::int8_t checkBase() const override { return Base; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// This and the next three are about the picked buildings.
struct GAICommandBuildingUpgrade : SideCommand {
    RECORD_CLASS(GAICommandBuildingUpgrade)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandBuildingUpgradeCancel : SideCommand {
    RECORD_CLASS(GAICommandBuildingUpgradeCancel)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandBuildingRemove : SideCommand {
    RECORD_CLASS(GAICommandBuildingRemove)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// They vanish, whoever owns them.
struct GAICommandEraseBuildings : GAICommand {
    RECORD_CLASS(GAICommandEraseBuildings)
    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
