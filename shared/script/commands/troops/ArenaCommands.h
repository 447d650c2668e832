#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAIUnitSet;

/// Where the side's units go when the next stage begins.
struct GAICommandAssemblyPointSet : SideCommand {
    RECORD_CLASS(GAICommandAssemblyPointSet)
    int X{};  // the cell
    int Y{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Moves the side's spawn zone.
struct GAICommandSpawnSet : SideCommand {
    RECORD_CLASS(GAICommandSpawnSet)
    int X{};  // the cell in its middle
    int Y{};
    int Radius{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandArenaDiscardUnit : GAICommand {
    RECORD_CLASS(GAICommandArenaDiscardUnit)
    int DeckPos{};

    void verifyVariablesSideless(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandArenaOrderUnitDrop : GAICommand {
    RECORD_CLASS(GAICommandArenaOrderUnitDrop)
    int DeckPos{};
    int X{};  // the cell
    int Y{};

    void verifyVariablesSideless(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Fills the side's deck. Only the types count.
struct GAICommandArenaUnitDeckSlotsSet : SideCommand {
    RECORD_CLASS(GAICommandArenaUnitDeckSlotsSet)
    Array<Ref<GAIUnitSet>> Units;

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Drops one unit of each type into the side's spawn zone.
struct GAICommandTroopDropArena : SideCommand {
    RECORD_CLASS(GAICommandTroopDropArena)
    std::int8_t Base{};
    List<Ref<GAIUnitSet>> Units;

    void verifyVariables(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
