#pragma once
#include "platform/values/Enum.h"

namespace zarn::inline battle {

/// How a side or an alliance fares. Negative values are final.
ENUM(AliveEnum, LOST_AFTER_REMOVAL = -5, FLEE = -4, CHEAT = -3, SURRENDER = -2, LOST = -1, UNKNOWN = 0,
     OK = 1, WIN = 2, NO_HQ = 3)

/// Who plays a side: a person, or a bot that passes for one, shows itself, or is no one's enemy by itself.
ENUM(PlayerTypeEnum, ALIVE, BOT_HIDDEN, BOT_OPEN, BOT_NEUTRAL)

/// How far an objective, a quest or a condition of the battle is.
ENUM(StateEnum, PROGRESS, COMPLETE, FAILED)

/// The keys of BattleSide::Talents.
struct TalentTypes {
    CONSTANTS(ATTACK_NEUTRALS = 1, DEFEND_NEUTRALS = 2, HERO_ACTIVE_INIT = 3, MANA_TOTAL = 4, MANA_INIT = 5,
              MANA_REGEN_BASE = 6, MANA_REGEN_WELL = 7, SCROLL_COOLDOWN = 8, GOLD_INIT = 9, LUMBER_INIT = 10,
              BU_REGEN = 11, REPAIR_DISCOUNT = 12, BU_NEXT_DISCOUNT = 13, GOLD_CHEST = 14, LUMBER_CHEST = 15,
              FOOD_INIT = 16, CAPTURE_CHEST = 17, CAPTURE_FLAG = 18, GOLD_IDOL = 19, ELEMENTAL_DAMAGE = 20,
              FOOD_SEA_FARM = 21, ARENA_ENERGY_STAGE = 22, ARENA_ENERGY_REGEN = 23, ARENA_ENERGY_INIT = 24,
              ARENA_UNITS_REGEN = 25, ARENA_POINTS = 26, ARENA_SLOT_COOLDOWN = 27)
};

}  // namespace zarn::inline battle
