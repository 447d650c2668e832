#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Coordinate;
struct FlagJumpSide;
}  // namespace zarn::inline battle

namespace zarn::inline script {

/// Calls a markup by chance.
struct GAICommandChanceJump : GAICommand {
    RECORD_CLASS(GAICommandChanceJump)
    int TotalChance{};
    Array<Ref<Coordinate>> Values;  // X is the weight, Y the markup

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Calls one of the markups whose ids are in a range.
struct GAICommandRandomJump : GAICommand {
    RECORD_CLASS(GAICommandRandomJump)
    int IdFrom{};
    int IdTo{};  // included

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Calls the markup that goes with a counter's amount.
struct GAICommandCounterJump : SideCommand {
    RECORD_CLASS(GAICommandCounterJump)
    int IdCounter{};
    Array<Ref<Coordinate>> Values;  // X is the least amount, Y the markup; below 0 for none
    bool ExactCountMatch{};         // X is the exact amount

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Calls the markup that goes with a trigger's value.
struct GAICommandTriggerJump : GAICommand {
    RECORD_CLASS(GAICommandTriggerJump)
    int IdTrigger{};
    Array<Ref<Coordinate>> Values;  // X is the least value, Y the markup; below 0 for none

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Calls a markup whenever a flag or check point is captured.
struct GAICommandFlagJump : GAICommand {
    RECORD_CLASS(GAICommandFlagJump)
    int X{};  // the cell
    int Y{};
    Array<Ref<FlagJumpSide>> Sides;

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandFlagJumpCancel : GAICommand {
    RECORD_CLASS(GAICommandFlagJumpCancel)
    int X{};
    int Y{};

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Leads into a block without calling it.
struct GAICommandDomination : GAICommand {
    RECORD_CLASS(GAICommandDomination)
    std::int8_t Domination{};  // 0: the command does nothing
    int Gomarkup{};            // the markup at which the script goes on

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
