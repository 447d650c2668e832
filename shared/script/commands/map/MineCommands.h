#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Lays mines all over an area.
struct GAICommandMineField : SideCommand {
    RECORD_CLASS(GAICommandMineField)
    int TypeId{};
    int X{};  // cells
    int Y{};
    int W{};
    int H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandGoldMine : GAICommand {
    RECORD_CLASS(GAICommandGoldMine)
    int X{};  // its upper left cell
    int Y{};
    std::int16_t Angle{};  // degrees
    int Resources{};
    int ResourceSetId{};  // above 0: the battle's set in place of the resources

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
