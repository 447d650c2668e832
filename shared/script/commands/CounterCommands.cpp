#include "shared/script/commands/CounterCommands.h"

namespace zarn::inline script {

RECORD(GAICommandCounter, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1113,
       {
           FIELD(1, BuUn),
           GAI_FIELDS(2),
           FIELD(6, Id),
           FIELD(7, SideId),
           FIELD(8, Subtype),
           FIELD(9, Type),
           FIELD(10, Decrement),
           TEXT("GAICommandCounter{type=<Type>, subtype=<Subtype>, bu_un=<BuUn>, id=<Id>, "
                "decrement=<Decrement>"),
       })

RECORD(GAICommandCounterInc, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1114,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, Inc),
           FIELD(7, SideId),
           TEXT("GAICommandCounterInc{inc=<Inc>, id=<Id>"),
       })

RECORD(GAICommandPickAmountToCounter, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1176,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, SideId),
           TEXT("GAICommandPickAmountToCounter{id=<Id>"),
       })

RECORD(GAICommandTrainingUnitsToCounter, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1193,
       {
           FIELD(1, CounterId),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, Subtype),
           FIELD(8, Type),
           TEXT("GAICommandTrainingUnitsToCounter{counterId=<CounterId>, type=<Type>, subtype=<Subtype>"),
       })

}  // namespace zarn::inline script
