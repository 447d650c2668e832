#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct UnitType;

/// A stage of the arena mode.
struct AdventureStageType : Prototype {
    RECORD_CLASS(AdventureStageType)
    int TickStart{};

    // What comes with it
    int FoodInit{};       // so much more food supply, and as much portal energy
    int FoodPerMinute{};  // portal energy
    int FoodForDiscardUnit{};
    int FoodForDiscardHero{};

    // On offer
    Array<Ref<UnitType>> Units;
    Array<Ref<UnitType>> Heroes;
    int HeroesAmount{};  // slots for heroes
};

}  // namespace zarn::inline battle
