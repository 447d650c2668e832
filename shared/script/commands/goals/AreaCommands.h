#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// An area in which units are counted for a quest.
struct GAICommandGatherArea : SideCommand {
    RECORD_CLASS(GAICommandGatherArea)
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Type{};  // what Subtype says of the units that count: 0 nothing, 1 a category, 2 a unit type
    int Subtype{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Names the area to which the picked units are to be brought.
struct GAICommandTroopEvacuate : SideCommand {
    RECORD_CLASS(GAICommandTroopEvacuate)
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Remove{};   // 1: those who arrive leave the map
    std::int8_t OwnData{};  // not 0: the area remembers who arrived, not the units

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
