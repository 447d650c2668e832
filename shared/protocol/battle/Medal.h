#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

/// What a medal is for. Some kinds add to the reward of a battle, others change what the rest add.
ENUM(MedalTypeEnum, GAME_DURATION = 0, SCROLLS_USED = 1, HEROES_USED = 2, BATTLE_ACTIVITY = 3,
     BP_MULTIPLIER = 4, BP_BONUS = 5, BATTLE_ACTIVITY_ARENA = 6, BATTLE_REWARD_MULTIPLIER = 7,
     ARENA_POINTS_BONUS = 8)

ENUM(MedalGradeEnum, NONE = 0, BRONZE = 1, SILVER = 2, GOLD = 3)

/// A medal that a player won in a battle.
struct Medal : IObject {
    RECORD_CLASS(Medal)
    zarn::MedalTypeEnum MedalTypeEnum{};
    MedalGradeEnum MedalGrade{};
    Text Icon;
    int Hint{};      // of the localized text
    int Priority{};  // the smallest is shown first

    // What it adds to the reward
    int Coins{};
    int BattlePassPoints{};
    int ArenaPoints{};

    // BATTLE_REWARD_MULTIPLIER: the factor for the coins and points of all medals
    int BattleRewardMultiplier{};

    // BP_MULTIPLIER: the factors for the coins and for the points of all medals
    float CoinsMultiplierFloat{};
    float BattlePassPointsMultiplierFloat{};
    int CoinsMultiplier{};
    int BattlePassPointsMultiplier{};

    // BP_BONUS: for so many wins a day, and when the count starts again
    int WinsPerDayBP{};
    DateTime RefreshDateWinBattlesBP;

    Medal() = default;
    Medal(int coins, int battlePassPoints, zarn::MedalTypeEnum type)
        : MedalTypeEnum(type), Coins(coins), BattlePassPoints(battlePassPoints) {}
    Medal(zarn::MedalTypeEnum type, float coinsMultiplier, float battlePassPointsMultiplier)
        : MedalTypeEnum(type),
          CoinsMultiplierFloat(coinsMultiplier),
          BattlePassPointsMultiplierFloat(battlePassPointsMultiplier) {}
    Medal(int arenaPoints, zarn::MedalTypeEnum type) : MedalTypeEnum(type), ArenaPoints(arenaPoints) {}
    Medal(zarn::MedalTypeEnum type, int battlePassPointsMultiplier)
        : MedalTypeEnum(type), BattlePassPointsMultiplier(battlePassPointsMultiplier) {}
};

/// A kind of medal, out of the rule tables.
struct MedalType : Entity {
    RECORD_CLASS(MedalType)
    zarn::MedalTypeEnum MedalTypeEnum{};
    Text Icon;
    Text Hint;
    int IntHint{};  // of the localized text
    int Priority{};
};

}  // namespace zarn
