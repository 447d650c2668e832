#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// What one of a side's heroes did.
struct HeroPlayerStatistics : IObject {
    RECORD_CLASS(HeroPlayerStatistics)
    int CreateTick{};  // when it last came
    int TotalTick{};   // how long it lived, without the life that goes on
    int CreateCount{};
    int DeathCount{};
    int ActiveAbilitiesCount{};
    int PassiveAbilitiesCount{};

    void increaseCreateCountAndAddUnitCreateTime(int nowTick) {
        CreateTick = nowTick;
        CreateCount++;
    }
    void increaseDeathCountAndAddUnitLifeTime(int nowTick) {
        DeathCount++;
        TotalTick += nowTick - CreateTick;
    }
};

/// What a side did in a battle, for its player's achievements. Types are known by the last four digits of
/// their ids.
struct BattleAchievements : IObject {
    RECORD_CLASS(BattleAchievements)

    /// The keys of Resources.
    static constexpr int RESOURCES_GOLD_MINED = 1;
    static constexpr int RESOURCES_LUMBER_MINED = 2;
    static constexpr int RESOURCES_MANA_REGENERATED = 3;
    static constexpr int RESOURCES_GOLD_FLAGGED = 4;
    static constexpr int RESOURCES_CHEST_CAPTURED = 5;
    static constexpr int RESOURCES_GOLD_CAPTURED = 6;
    static constexpr int RESOURCES_LUMBER_CAPTURED = 7;
    static constexpr int RESOURCES_GOLD_SPENT = 8;
    static constexpr int RESOURCES_LUMBER_SPENT = 9;
    static constexpr int RESOURCES_FOOD_SUPPLY_MAX = 10;
    static constexpr int RESOURCES_FOOD_SUPPLY_POSSIBLE = 11;
    static constexpr int RESOURCES_SILVER_MINED = 12;
    static constexpr int RESOURCES_SILVER_SPENT = 13;

    Map<int, int> Resources{Present};

    // Units and buildings
    Map<int, int> Trained{Present};
    Map<int, int> Replaced{Present};  // cards taken out of the arena's deck
    Map<int, int> DamageDealt{Present};
    /// How many of each type were destroyed by each type. Types that are no units have a minus.
    Map<int, Map<int, int>> Destroyed{Present};
    Map<int, std::int8_t> MaxUpgLevelByBldId{Present};
    Map<int, int> FlagsCaptured{Present};

    // Heroes
    Map<int, Ref<HeroPlayerStatistics>> HeroPlayerStatisticsByHeroId{Present};
    Map<int, int> HeroAbilities{Present};

    // Scrolls
    Map<int, int> ScrollsSpent{Present};
    Map<int, int> ScrollsSpentByRarity{Present};
    Map<int, int> ScrollsSpentByType{Present};
};

}  // namespace zarn::inline battle
