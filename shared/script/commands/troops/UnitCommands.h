#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Dynamic;
}

namespace zarn::inline script {

// Orders for the picked units, as players give them.

/// Sends them to a cell, or to a target there.
struct GAICommandUnitsMove : SideCommand {
    RECORD_CLASS(GAICommandUnitsMove)
    CONSTANTS(SEARCH_NONE, SEARCH_GOLD_MINE, SEARCH_TREE)

    std::int16_t X{};
    std::int16_t Y{};
    int SearchType{};      // the target at that cell
    int TargetPickId{};    // the kept selection with the target; 0 for none
    std::int8_t Forced{};  // 1: they pass by their enemies
    bool SameSpeed{};
    bool TakePosition{};  // those who can besiege do so on arrival

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    Dynamic* tryGetTargetDynamic(const Battle& battle) const;
};

/// Sends them back and forth between two cells.
struct GAICommandUnitsPatrol : SideCommand {
    RECORD_CLASS(GAICommandUnitsPatrol)
    std::int16_t X1{};
    std::int16_t Y1{};
    std::int16_t X2{};
    std::int16_t Y2{};

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandUnitsBombard : SideCommand {
    RECORD_CLASS(GAICommandUnitsBombard)
    std::int16_t X{};  // the cell
    std::int16_t Y{};

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandUnitsRotate : SideCommand {
    RECORD_CLASS(GAICommandUnitsRotate)
    std::int16_t Orient{};  // degrees

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandUnitsStop : SideCommand {
    RECORD_CLASS(GAICommandUnitsStop)
    bool Hold{};  // they hold their position

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
