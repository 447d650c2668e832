#pragma once
#include "shared/protocol/serialization/Record.h"

namespace zarn {

struct UnitType;

/// A stage of the arena mode.
struct AdventureStageType : Prototype {
    RECORD_CLASS(AdventureStageType)
    int TickStart{};

    // What comes with it. Portal energy is called food here.
    int FoodInit{};
    int FoodPerMinute{};
    int FoodForDiscardUnit{};
    int FoodForDiscardHero{};

    // On offer
    Array<Ref<UnitType>> Units;
    Array<Ref<UnitType>> Heroes;
    int HeroesAmount{};  // slots for heroes
};

}  // namespace zarn
