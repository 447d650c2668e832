#pragma once
#include <cstdint>

#include "platform/values/Enum.h"

// What a unit can be doing.

namespace zarn::inline battle {

/// The tasks from GOLD_HARVEST on are those of workers.
ENUM(TaskEnum, WAIT = 0, PATROL = 1, MINE_LAYING = 2, IMPLOSION = 3, MINE_DETECTING = 4,
     HERO_ABILITY_ACTIVE = 5, GOLD_HARVEST = 10, GOLD_RETURN = 11, LUMBER_HARVEST = 12, LUMBER_RETURN = 13,
     CONSTRUCTION = 14, REPAIR = 15, SHELTER = 16)

/// The task that the player sees: the values of Unit::TaskVisual.
struct UnitTaskType {
    CONSTANTS(NONE = 0, PATROL = 1, DEFEND = 2, HOLD_POSITION = 3, HIDE = 4, BOMBARD = 5, MINE = 6,
              DEMINE = 7, DONT_SHOOT = 8)
};

/// What a view is told that a unit begins.
struct UnitActionType {
    CONSTANTS(NONE = 0, MOVE = 1)
};

/// The steps of a change into or out of the special state.
ENUM(SiegeStageEnum, SEIZE_FIRE, ROTATE_WEAPONS, TRANSFORM)

/// How the player sees a unit. HIDDEN: an own one that is concealed, or an enemy's whose place alone is
/// known.
ENUM(UnitVisibleEnum, FALSE, HIDDEN, TRUE, DETECTED)

/// How far a unit is that sets off at once, before its path is known: the values of Unit::FastResponseStage.
struct FastResponse {
    CONSTANTS(INIT_STEP = -1, NONE = 0, WAIT_CALC_PATH = 1, BEFORE_MOVE = 2, MOVE = 3)
};

/// How the shown body gathers and loses speed: the values of Unit::AccelStage.
struct AccelerateStage {
    CONSTANTS(STAND = 0, ACCELERATE = 1, GO = 2, TURN = 3, BREAK = 4)
};

/// The bits of Unit::Flag.
struct UnitFlags {
    static constexpr std::int8_t FLAG_FORCED_ON_ENSNARE = 1;  // goes on with its forced order afterwards
    static constexpr std::int8_t FLAG_MOVING_BACKWARDS = 2;
    static constexpr std::int8_t FLAG_HERO_MOVED_WHILE_ACTIVE_ABILITY = 4;
    static constexpr std::int8_t FLAG_DOUBLE_SIEGE_MODE = 8;  // it will change back once it has changed
    static constexpr std::int8_t FLAG_WALKING_DUMMY = 16;     // its dummy holds the cell that it enters
    static constexpr std::int8_t FLAG_SIEGE_MODE = 32;        // changes its state
    static constexpr std::int8_t FLAG_JUMPING_DUMMY = 64;     // jumps or spurts
    static constexpr std::int8_t FLAG_NO_CORPSE = -128;
    static constexpr std::int8_t FLAG_WALKING_AND_JUMPING_DUMMY = FLAG_WALKING_DUMMY | FLAG_JUMPING_DUMMY;
    static constexpr std::int8_t FLAG_SIEGE_MODE_AND_JUMPING_DUMMY = FLAG_SIEGE_MODE | FLAG_JUMPING_DUMMY;
    static constexpr int FLAG_ALL = 255;
};

}  // namespace zarn::inline battle
