#include "shared/protocol/economy/Upgrade.h"

#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FunctionDescriptor.h"

namespace zarn {

RECORD(UpgradeLevel, Meta, "com.holmvik.zarn.entities.upgrade", 4,
       {
           FIELD(1, Actions),
           FIELD(2, Card),
           FIELD(3, CostBooks),
           FIELD(4, CostCards),
           FIELD(5, CostHard),
           FIELD(6, CostSoft),
           FIELD(7, EarnXp),
           FIELD(9, Lvl),
           FIELD(10, OwnerId),
           FIELD(11, ReqLeague),
           FIELD(12, ReqLvl),
           FIELD(13, ScrollXp),
           FIELD(14, Type),
           FIELD(15, Level),
           TEXT("UpgradeLevel{level=<Level>, costSoft=<CostSoft>, costHard=<CostHard>, "
                "costCards=<CostCards>, reqLeague=<ReqLeague>, reqLvl=<ReqLvl:id>, earnXp=<EarnXp>, "
                "actions=<Actions>, card=<Card>, type=<Type>, ownerId=<OwnerId>, "
                "scrollXp=<ScrollXp>, costBooks=<CostBooks>} <Entity>"),
       })

RECORD(Upgrade, Entities, "com.holmvik.zarn.entities.upgrade", 6013,
       {
           FIELD(1, UpgradeLevels),
           TEXT("Upgrade{upgradeLevels.size=<UpgradeLevels:size>}"),
       })

RECORD(UpgradeUnit, Entities, "com.holmvik.zarn.entities.upgrade", 6016,
       {
           FIELD(1, Owner),
           FIELD(2, UpgradeLevels),
           TEXT("UpgradeUnit{owner=<Owner>} <Upgrade>"),
       })

RECORD(UpgradeBuilding, Entities, "com.holmvik.zarn.entities.upgrade", 6014,
       {
           FIELD(1, Owner),
           FIELD(2, UpgradeLevels),
           TEXT("UpgradeBuilding{owner=<Owner>} <Upgrade>"),
       })

RECORD(UpgradeScroll, Entities, "com.holmvik.zarn.entities.upgrade", 6015,
       {
           FIELD(1, Owner),
           FIELD(2, UpgradeLevels),
           TEXT("UpgradeScroll{owner=<Owner>} <Upgrade>"),
       })

}  // namespace zarn
