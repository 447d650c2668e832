/*
 * Registers the record with the rules for workers, giving each member its field number.
 */
#include "shared/battle/rules/PeasantType.h"

namespace zarn::inline battle {

// The names run alphabetically up to 15, with 6 left out; 16 and 17 follow outside that order, so
// a number cannot be worked out from a member's place in the list.
RECORD(PeasantType, Battle, "com.holmvik.zarn.entities.battle", 200,
       {
           FIELD(1, ConstructionBonus),
           FIELD(2, HarvestGoldAmount),
           FIELD(3, HarvestGoldTime),
           FIELD(4, HarvestLumberAmount),
           FIELD(5, HarvestLumberTime),
           FIELD(7, NextInConstructionPerc),
           FIELD(8, RepairBuildingPricePerc),
           FIELD(9, RepairBuildingTimePerc),
           FIELD(10, RepairUnitPricePerc),
           FIELD(11, RepairUnitTimePerc),
           FIELD(12, SearchBuilderRadius),
           FIELD(13, SearchMineRadius),
           FIELD(14, SearchStorageRadius),
           FIELD(15, UnloadTime),
           FIELD(16, SearchBuilderRadiusCount),
           FIELD(17, HarvestTargetTreeRadius),
       })

}  // namespace zarn::inline battle
