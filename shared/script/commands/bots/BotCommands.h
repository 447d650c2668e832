#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct EnemyArmyConditional;
}

namespace zarn::inline script {

struct GAIUnitSet;

/// Has a bot base train units.
struct GAICommandArmySet : SideCommand {
    RECORD_CLASS(GAICommandArmySet)
    int Interval{};  // only as a base's standing order: ticks from one army to the next; 0: one, -1: none
    std::int8_t Base{};
    Array<Ref<GAIUnitSet>> Units;

    std::int8_t checkBase() const override { return Base; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Has the side train units when its enemies have enough of some kind.
struct GAICommandArmyConditional : SideCommand {
    RECORD_CLASS(GAICommandArmyConditional)
    std::int8_t Base{};  // -1: in all bases
    std::int8_t Type{};  // what Subtype says of the enemy's units: 0 nothing, 1 a category, 2 a unit type
    int Subtype{};
    std::int8_t Amount{};  // the least number of them
    Array<Ref<GAIUnitSet>> Units;

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    bool IsMetBy(const EnemyArmyConditional& army) const;
};

/// Sets how often a bot base attacks.
struct GAICommandAttackSet : SideCommand {
    RECORD_CLASS(GAICommandAttackSet)
    CONSTANTS(TYPE_LAND_WATER, TYPE_LAND, TYPE_WATER, TYPE_FIGHTER, TYPE_BOMBER, TYPE_NUCLEAR)

    int Interval{};  // ticks; 0: only once, -1: never
    std::int8_t Base{};
    std::int8_t Type{};

    std::int8_t checkBase() const override { return Base; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandBotChestsCapture : SideCommand {
    RECORD_CLASS(GAICommandBotChestsCapture)
    CONSTANTS(BOT_IGNORES_CHESTS, BOT_CAN_INTERRUPT_CHESTS_CAPTURE, BOT_CAN_CAPTURE_CHESTS)

    int BotChestsInteraction{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandBotFlagCapture : SideCommand {
    RECORD_CLASS(GAICommandBotFlagCapture)
    CONSTANTS(BOT_CAN_CAPTURE_FLAGS, BOT_CAN_INTERRUPT_FLAGS_CAPTURE, BOT_IGNORES_FLAGS)

    int BotFlagInteraction{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
