#pragma once
#include "shared/battle/tick/Battle.h"

namespace zarn::inline battle {

constexpr int kTicksPerMinute = 600;

namespace BattleAct {

/// Whether two ids are those of one object or of its dummy.
constexpr bool compareDummyId(int id, int value) {
    return id % BattleConstants::DUMMY_ID_DIAP == value % BattleConstants::DUMMY_ID_DIAP;
}

inline bool isFeatureEnabled(const Battle& battle, BattleLogicFeature feature) {
    return battle.EnabledFeatures.Contains(feature);
}

}  // namespace BattleAct

namespace RandomUtils {

/// Draws one number and gives what is left of it over `bound`.
int getRandomInt(Battle& battle, int bound);

}  // namespace RandomUtils

namespace UnitUtils {

/// Puts a unit into the side's first slot that is empty or whose unit is gone. False when there is none.
bool findUnitArrayPos(BattleSide& side, Unit& un);

}  // namespace UnitUtils

}  // namespace zarn::inline battle
