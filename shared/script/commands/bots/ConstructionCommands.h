#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Adds a building to the construction schedule of a bot base.
struct GAICommandConstruction : SideCommand {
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
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Sets the pace at which a bot base builds.
struct GAICommandConstructionSchedule : SideCommand {
    RECORD_CLASS(GAICommandConstructionSchedule)
    /// What ends the schedule: nothing, the loss of all buildings, or that of the headquarters.
    CONSTANTS(STATE_NONE, STATE_TOTAL, STATE_HQ)

    std::int8_t Base{};
    int Interval{};  // ticks; 0: it does not build, -1: at every tick
    std::int8_t State{};
    std::int8_t Tick{};  // 0: what is on the schedule is due from now on
    int DamageDelay{};   // ticks that it rests after the loss of a building

    std::int8_t checkBase() const override { return Base; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
