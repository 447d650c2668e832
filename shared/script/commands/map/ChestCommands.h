#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Puts a chest onto the map.
struct ChestCommand : GAICommand {
    std::int16_t X{};  // the cell
    std::int16_t Y{};
    std::int8_t Occupation{};  // of OccupationEnum: on land or on water
    std::int8_t Type{};        // of BonusChestTypeEnum
    std::int8_t Model{};

    // What is in it
    int Gold{};
    int Lumber{};
    int Mana{};
    int Food{};
    int Silver{};
    int ResourceSetId{};  // above 0: the battle's set in place of the gold and the lumber
    Array<int> Jumps;     // the markup to call, by the id of the side that takes it; the first for all others

    void verifyVariables(Battle& battle) override;
};

struct GAICommandBonusChest : ChestCommand {
    RECORD_CLASS(GAICommandBonusChest)
    std::int8_t Radius{};        // cells around the place that will do as well
    bool DoNotCreateIfExists{};  // no chest when another one is near

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// The chest can be seen before it can be taken.
struct GAICommandSmartChest : ChestCommand {
    RECORD_CLASS(GAICommandSmartChest)
    int PreviewDurationTicks = 600;

    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
