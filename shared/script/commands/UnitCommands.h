#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// Orders for the picked units, as players give them.

/// Sends them to a cell, or to a target there.
struct GAICommandUnitsMove : GAICommand {
    RECORD_CLASS(GAICommandUnitsMove)
    CONSTANTS(SEARCH_NONE, SEARCH_GOLD_MINE, SEARCH_TREE)

    std::int16_t X{};
    std::int16_t Y{};
    int SearchType{};      // the target at that cell
    int TargetPickId{};    // the kept selection with the target; 0 for none
    std::int8_t Forced{};  // 1: they pass by their enemies
    bool SameSpeed{};
    bool TakePosition{};  // those who can besiege do so on arrival
};

/// Sends them back and forth between two cells.
struct GAICommandUnitsPatrol : GAICommand {
    RECORD_CLASS(GAICommandUnitsPatrol)
    std::int16_t X1{};
    std::int16_t Y1{};
    std::int16_t X2{};
    std::int16_t Y2{};
};

struct GAICommandUnitsBombard : GAICommand {
    RECORD_CLASS(GAICommandUnitsBombard)
    std::int16_t X{};  // the cell
    std::int16_t Y{};
};

struct GAICommandUnitsRotate : GAICommand {
    RECORD_CLASS(GAICommandUnitsRotate)
    std::int16_t Orient{};  // degrees
};

struct GAICommandUnitsStop : GAICommand {
    RECORD_CLASS(GAICommandUnitsStop)
    bool Hold{};  // they hold their position
};

struct GAICommandSpecMode : GAICommand {
    RECORD_CLASS(GAICommandSpecMode)
    CONSTANTS(ACT_STOP, ACT_HOLD, ACT_SIEGE_TO, ACT_SIEGE_FROM, ACT_HIDE, ACT_DEFEND, ACT_RESET_SPEED,
              ACT_DONT_SHOOT)

    std::int8_t Act{};
};

struct GAICommandHeroAbilityActive : GAICommand {
    RECORD_CLASS(GAICommandHeroAbilityActive)
    int UnitTypeId{};
    std::int16_t X{};  // logic units
    std::int16_t Y{};
};

struct GAICommandResetActiveAbilityCooldown : GAICommand {
    RECORD_CLASS(GAICommandResetActiveAbilityCooldown)
};

// The ways to move that the player is not to use from now on

struct GAICommandUnitAssaultMoveDisable : GAICommand {
    RECORD_CLASS(GAICommandUnitAssaultMoveDisable)
};

struct GAICommandUnitForcedMoveDisable : GAICommand {
    RECORD_CLASS(GAICommandUnitForcedMoveDisable)
};

// What the side trains

struct GAICommandBuyUnit : GAICommand {
    RECORD_CLASS(GAICommandBuyUnit)
    int UnitType{};
    int HeroSlot{};  // -1 for any
};

struct GAICommandCancelBuyUnit : GAICommand {
    RECORD_CLASS(GAICommandCancelBuyUnit)
    int UnitType{};
};

}  // namespace zarn::inline script
