#pragma once
#include "shared/battle/commands/AIComm.h"

namespace zarn::inline battle {

/// Has a building train a unit or a hero.
struct AICommBuyUnit : AIComm {
    RECORD_CLASS(AICommBuyUnit)
    int UnType{};
    int Bu{};        // below 0 for any
    int HeroSlot{};  // -1 for units that are no heroes
};

struct AICommCancelBuyUnit : AIComm {
    RECORD_CLASS(AICommCancelBuyUnit)
    int UnType{};
    int Bu{};
};

/// Plays a card of the deck.
struct AICommAdventureUnitDrop : AIComm {
    RECORD_CLASS(AICommAdventureUnitDrop)
    int DeckPos{};  // 0 for the hero
    int X{};        // the cell
    int Y{};
};

/// Throws a card of the deck away.
struct AICommAdventureUnitDiscard : AIComm {
    RECORD_CLASS(AICommAdventureUnitDiscard)
    int DeckPos{};
};

/// Where the side's units go when the next stage begins.
struct AICommArenaAssemblyPointSet : AIComm {
    RECORD_CLASS(AICommArenaAssemblyPointSet)
    int X{};  // the cell
    int Y{};
};

}  // namespace zarn::inline battle
