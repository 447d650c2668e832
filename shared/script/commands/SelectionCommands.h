#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Picks units or buildings, for the commands that work with what is picked.
struct PickCommand : GAICommand {
    CONSTANTS(TYPE_ANY, TYPE_CATEGORY, TYPE_EXACT)

    std::int8_t Id{};    // the place where the selection is kept
    std::int8_t Olds{};  // 1: in addition to those that are picked

    // What is picked
    std::int8_t Type{};
    int Subtype{};       // a category, or a unit or building type, as Type says
    std::int8_t Base{};  // the bot base; -1 for any
    int X{};             // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Amount{};  // the most; 0: all
};

struct GAICommandPickUnits : PickCommand {
    RECORD_CLASS(GAICommandPickUnits)
    CONSTANTS(MODE_SIMPLE, MODE_CUTE_ONLY, MODE_COMBINED)

    std::int8_t Mode{};  // those who are there, those who are still to come, or both
};

struct GAICommandPickBuildings : PickCommand {
    RECORD_CLASS(GAICommandPickBuildings)
    std::int8_t Upg{};  // the level, 1 for the first; 0 for any
    bool IgnoreConstructingBuildings{};
};

/// Picks again what was kept.
struct GAICommandPickLoad : GAICommand {
    RECORD_CLASS(GAICommandPickLoad)
    std::int8_t Id{};
};

/// Has the following commands use the place of a markup call, or a kept one, in place of their own.
struct GAICommandPassCoord : GAICommand {
    RECORD_CLASS(GAICommandPassCoord)
    std::int8_t State{};  // of Battle::PassCoordState
    int Curr{};           // the kept place; below 0 for that of the call
};

}  // namespace zarn::inline script
