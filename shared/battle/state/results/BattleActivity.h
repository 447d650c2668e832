#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// What makes a side active.
ENUM(BattleActivityCategoryEnum, BUILDINGS_DESTROYED, HEROES_KILLED, UNITS_KILLED, FLAG_CAPTURE_TIME)

/// A side's numbers in each category.
struct BattleSideActivity : IObject {
    RECORD_CLASS(BattleSideActivity)
    int AllianceId{};
    Map<BattleActivityCategoryEnum, int> Values;

    BattleSideActivity() = default;
    /// With every category at 0.
    explicit BattleSideActivity(int allianceId);
};

/// How active the sides are, which decides a battle that runs out of time.
struct BattleActivity : IObject {
    RECORD_CLASS(BattleActivity)
    Map<int, Ref<BattleSideActivity>> Values;              // by side id
    Map<int, Ref<BattleSideActivity>> ActivationCounters;  // events that make a category count
    Map<BattleActivityCategoryEnum, bool> CategoriesActivated;
    List<BattleActivityCategoryEnum> Categories;  // in the order in which they are looked at
};

}  // namespace zarn::inline battle
