#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAICoordinate;
struct GAIUnitSet;

/// Has a bot base train units.
struct GAICommandArmySet : GAICommand {
    RECORD_CLASS(GAICommandArmySet)
    int Interval{};  // ticks from one army to the next; 0: only one, -1: none
    std::int8_t Base{};
    Array<Ref<GAIUnitSet>> Units;
    std::int8_t checkBase() const override { return Base; }
};

/// Has the side train units when its enemies have enough of some kind.
struct GAICommandArmyConditional : GAICommand {
    RECORD_CLASS(GAICommandArmyConditional)
    std::int8_t Base{};  // -1: in all bases
    std::int8_t Type{};  // what Subtype says of the enemy's units: 0 nothing, 1 a category, 2 a unit type
    int Subtype{};
    std::int8_t Amount{};  // the least number of them
    Array<Ref<GAIUnitSet>> Units;
};

/// Sets how often a bot base attacks.
struct GAICommandAttackSet : GAICommand {
    RECORD_CLASS(GAICommandAttackSet)
    CONSTANTS(TYPE_LAND_WATER, TYPE_LAND, TYPE_WATER, TYPE_FIGHTER, TYPE_BOMBER, TYPE_NUCLEAR)

    int Interval{};  // ticks; 0: only once, -1: never
    std::int8_t Base{};
    std::int8_t Type{};
    std::int8_t checkBase() const override { return Base; }
};

/// A way for a bot's attacks, or an attack by air.
struct GAICommandRoute : GAICommand {
    RECORD_CLASS(GAICommandRoute)
    CONSTANTS(ROUTE_TYPE_LAND, ROUTE_TYPE_WATER, ROUTE_TYPE_MIXED, ROUTE_TYPE_PATROL, ROUTE_TYPE_CARAVAN,
              ROUTE_TYPE_FIGHTER, ROUTE_TYPE_BOMBER, ROUTE_TYPE_NUCLEAR)

    std::int8_t Base{};
    std::int8_t Type{};
    std::int8_t Speed{};    // of the units; 0: their own
    std::int8_t Trooped{};  // not 0: for the troops that were dropped last
    std::int8_t Ignore{};   // not 0: units that are attacking stay with it
    std::int8_t Corners{};  // not 0: a caravan may cut corners
    Array<Ref<GAICoordinate>> Coordinates;
    std::int8_t checkBase() const override { return Base; }
};

/// Where a bot base's new units go.
struct GAICommandGatherPoint : GAICommand {
    RECORD_CLASS(GAICommandGatherPoint)
    int X{};  // the cell; below 0 for none
    int Y{};
    std::int8_t Base{};
    std::int8_t checkBase() const override { return Base; }
};

/// An area in which units are counted for a quest.
struct GAICommandGatherArea : GAICommand {
    RECORD_CLASS(GAICommandGatherArea)
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Type{};  // what Subtype says of the units that count: 0 nothing, 1 a category, 2 a unit type
    int Subtype{};
};

/// Where the side's squads arrive.
struct GAICommandSquadZone : GAICommand {
    RECORD_CLASS(GAICommandSquadZone)
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    int Dx{};  // where they go from there
    int Dy{};
    std::int16_t Orient{};  // degrees
    std::int8_t Type{};     // the kind of squad, as SquadZone names them
};

struct GAICommandDomination : GAICommand {
    RECORD_CLASS(GAICommandDomination)
    std::int8_t Domination{};  // 0: the command does nothing
    int Gomarkup{};            // the markup at which the script goes on
};

struct GAICommandBotChestsCapture : GAICommand {
    RECORD_CLASS(GAICommandBotChestsCapture)
    CONSTANTS(BOT_IGNORES_CHESTS, BOT_CAN_INTERRUPT_CHESTS_CAPTURE, BOT_CAN_CAPTURE_CHESTS)

    int BotChestsInteraction{};
};

struct GAICommandBotFlagCapture : GAICommand {
    RECORD_CLASS(GAICommandBotFlagCapture)
    CONSTANTS(BOT_CAN_CAPTURE_FLAGS, BOT_CAN_INTERRUPT_FLAGS_CAPTURE, BOT_IGNORES_FLAGS)

    int BotFlagInteraction{};
};

}  // namespace zarn::inline script
