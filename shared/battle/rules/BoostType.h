#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// What a boost acts on; BU stands for buildings.
ENUM(ActEnum, ATTACK = 0, ARMOR = 1, SPEED = 2, SIGHT = 3, RANGE = 4, REGEN = 5, TRAIN = 6, ENERGY_REGEN = 7,
     SPEED_AIR = 8, CONTAINER_CAPTURE = 9, ATTACK_BU = 10, ARMOR_BU = 11, SIGHT_BU = 13, RANGE_BU = 14,
     REPAIR = 15, CONSTRUCTION = 16, ANTIAVIA_INC = 17, AVIA_DECR = 18, ANTIAVIA_RANGE = 19, GOLD = 20,
     ENERGY_GEN = 21, XP = 22, REDEPLOY_HQ = 30, REDEPLOY_SUPPLY = 31, REDEPLOY_ACCELERATE = 32)

ENUM(BoostCategoryEnum, BLUE = 0, RED = 1, GOLD = 2)
ENUM(BoostTypeEnum, FIRST = 1, TWO = 2, THREE = 3, FOUR = 4, FIVE = 5, SIX = 6, SEVEN = 7, NINE = 9)
ENUM(BoostTypeAtlasEnum, NONE = 0, FIRST = 1)

/// An advantage that a side can use for some time.
struct BoostType : Prototype {
    RECORD_CLASS(BoostType)
    BoostTypeEnum Type{};
    BoostCategoryEnum Category{};
    std::int8_t Rank{};

    Array<ActEnum> Act;
    Array<std::int16_t> Effect;  // one for each act
    std::int8_t Target{};
    std::int16_t Time{};  // in ticks

    Text Name;
    Text Description;
    Text Icon;
    BoostTypeAtlasEnum Atlas{};
};

struct TroopType : Prototype {
    RECORD_CLASS(TroopType)
    Text Icon;
    Text Name;
    Text Description;
    std::int16_t Power{};
    std::int8_t Level{};
    std::int8_t Rank{};
    Text Contrib;
    Text Units;
    std::int16_t PauseTime{};
};

}  // namespace zarn::inline battle
