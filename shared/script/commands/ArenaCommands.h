#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAIUnitSet;

/// Where the side's units go when the next stage begins.
struct GAICommandAssemblyPointSet : GAICommand {
    RECORD_CLASS(GAICommandAssemblyPointSet)
    int X{};  // the cell
    int Y{};
};

/// Moves the side's spawn zone.
struct GAICommandSpawnSet : GAICommand {
    RECORD_CLASS(GAICommandSpawnSet)
    int X{};  // the cell in its middle
    int Y{};
    int Radius{};
};

struct GAICommandArenaDiscardUnit : GAICommand {
    RECORD_CLASS(GAICommandArenaDiscardUnit)
    int DeckPos{};
};

struct GAICommandArenaOrderUnitDrop : GAICommand {
    RECORD_CLASS(GAICommandArenaOrderUnitDrop)
    int DeckPos{};
    int X{};  // the cell
    int Y{};
};

/// Fills the side's deck. Only the types count.
struct GAICommandArenaUnitDeckSlotsSet : GAICommand {
    RECORD_CLASS(GAICommandArenaUnitDeckSlotsSet)
    Array<Ref<GAIUnitSet>> Units;
};

/// Drops one unit of each type into the side's spawn zone.
struct GAICommandTroopDropArena : GAICommand {
    RECORD_CLASS(GAICommandTroopDropArena)
    std::int8_t Base{};
    List<Ref<GAIUnitSet>> Units;
};

}  // namespace zarn::inline script
