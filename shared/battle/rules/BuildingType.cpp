/*
 * Lists the fields of BuildingType under fixed numbers and has no logic of its own. The includes
 * complete the types that the header only declares, for Levels and Fraction.
 */
#include "shared/battle/rules/BuildingType.h"

#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/RuleEnums.h"

namespace zarn::inline battle {

// Number 8 is skipped. Available and AvailableEnum are separate fields with separate numbers, and
// the text form prints none of the fields.
RECORD(BuildingType, Battle, "com.holmvik.zarn.entities.battle", 8,
       {
           FIELD(1, Available),
           FIELD(2, Category),
           FIELD(3, Description),
           FIELD(4, Exit),
           FIELD(5, Fraction),
           FIELD(6, H),
           FIELD(7, HCollider),
           FIELD(9, Levels),
           FIELD(10, LifeInitPerc),
           FIELD(11, ModelName),
           FIELD(12, Name),
           FIELD(13, Order),
           FIELD(14, TrainAcc),
           FIELD(15, TrainDelay),
           FIELD(16, Type),
           FIELD(17, W),
           FIELD(18, WCollider),
           FIELD(19, CostMultiplier),
           FIELD(20, AvailableEnum),
           FIELD(21, FeatureToggle),
           TEXT("BuildingType{} <Prototype>"),
       })

}  // namespace zarn::inline battle
