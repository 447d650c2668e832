#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Gives the side a counter of events.
struct GAICommandCounter : SideCommand {
    RECORD_CLASS(GAICommandCounter)
    /// What is counted. The two that end in LIFE hold the percentage of the object that changed last.
    CONSTANTS(COUNTER_BU_CONSTR, COUNTER_UN_TRAIN, COUNTER_BU_LOSE, COUNTER_UN_LOSE, COUNTER_SIMPLE,
              COUNTER_QUEST, COUNTER_EVACUATE, COUNTER_EVAC_REMOVE, COUNTER_CHEST, COUNTER_CHECKPOINT,
              COUNTER_UNIT_LIFE, COUNTER_BUILDING_LIFE, COUNTER_BUILDING_UPGRADE, COUNTER_SCROLLS_USED)

    std::int8_t BuUn{};  // one of them
    std::int8_t Type{};  // of Counter: what Subtype says of the objects that count
    int Subtype{};
    int Id{};
    bool Decrement{};  // counts down

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandCounterInc : SideCommand {
    RECORD_CLASS(GAICommandCounterInc)
    std::int8_t Inc{};
    int Id{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Sets a counter to the number of picked objects.
struct GAICommandPickAmountToCounter : SideCommand {
    RECORD_CLASS(GAICommandPickAmountToCounter)
    int Id{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Adds the number of units in training to a counter.
struct GAICommandTrainingUnitsToCounter : SideCommand {
    RECORD_CLASS(GAICommandTrainingUnitsToCounter)
    CONSTANTS(TYPE_ANY, TYPE_CATEGORY, TYPE_EXACT)

    int CounterId{};
    int Type{};
    int Subtype{};  // a category or a unit type, as Type says

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
