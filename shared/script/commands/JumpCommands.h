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
};

/// Calls one of the markups whose ids are in a range.
struct GAICommandRandomJump : GAICommand {
    RECORD_CLASS(GAICommandRandomJump)
    int IdFrom{};
    int IdTo{};  // included
};

/// Calls the markup that goes with a counter's amount.
struct GAICommandCounterJump : GAICommand {
    RECORD_CLASS(GAICommandCounterJump)
    int IdCounter{};
    Array<Ref<Coordinate>> Values;  // X is the least amount, Y the markup; below 0 for none
    bool ExactCountMatch{};         // X is the exact amount
};

/// Calls the markup that goes with a trigger's value.
struct GAICommandTriggerJump : GAICommand {
    RECORD_CLASS(GAICommandTriggerJump)
    int IdTrigger{};
    Array<Ref<Coordinate>> Values;  // X is the least value, Y the markup; below 0 for none
};

/// Calls a markup whenever a flag or check point is captured.
struct GAICommandFlagJump : GAICommand {
    RECORD_CLASS(GAICommandFlagJump)
    int X{};  // the cell
    int Y{};
    Array<Ref<FlagJumpSide>> Sides;
};

struct GAICommandFlagJumpCancel : GAICommand {
    RECORD_CLASS(GAICommandFlagJumpCancel)
    int X{};
    int Y{};
};

}  // namespace zarn::inline script
