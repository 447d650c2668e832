/*
 * Defines the records for four script commands: picking units, picking buildings, picking a load
 * and passing a coordinate. Nothing runs as a sequence here; a record is a table that ties member
 * names to numbers, plus a TEXT template that refers to the same members in angle brackets. Within
 * a record the numbers run from 1 with no gap or repeat, and GAI_FIELDS(n) takes up four of them,
 * so the next FIELD is n + 4.
 */
#include "shared/script/commands/SelectionCommands.h"

namespace zarn::inline script {

// GAI_FIELDS(3) covers 3 to 6 here, which is why H is 7. The buildings record shares many names
// with this one but not their numbers: it has no Mode, so its Olds is 9 instead of 10 and later
// entries shift too. Its last two entries, 16 and 17, also break the alphabetical run, so a number
// can't be worked out by sorting names.
RECORD(GAICommandPickUnits, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1147,
       {
           FIELD(1, Amount),
           FIELD(2, Base),
           GAI_FIELDS(3),
           FIELD(7, H),
           FIELD(8, Id),
           FIELD(9, Mode),
           FIELD(10, Olds),
           FIELD(11, SideId),
           FIELD(12, Subtype),
           FIELD(13, Type),
           FIELD(14, W),
           FIELD(15, X),
           FIELD(16, Y),
           TEXT("GAICommandPickUnits{xy=[<X>,<Y>], wh=[<W>,<H>], id=<Id>, type=<Type>, "
                "subtype=<Subtype>, amount=<Amount>, base=<Base>, olds=<Olds>, mode=<Mode>"),
       })

RECORD(GAICommandPickBuildings, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1145,
       {
           FIELD(1, Amount),
           FIELD(2, Base),
           GAI_FIELDS(3),
           FIELD(7, H),
           FIELD(8, Id),
           FIELD(9, Olds),
           FIELD(10, SideId),
           FIELD(11, Subtype),
           FIELD(12, Type),
           FIELD(13, W),
           FIELD(14, X),
           FIELD(15, Y),
           FIELD(16, IgnoreConstructingBuildings),
           FIELD(17, Upg),
           TEXT("GAICommandPickBuildings{xy=[<X>,<Y>], wh=[<W>,<H>], id=<Id>, type=<Type>, "
                "subtype=<Subtype>, upg=<Upg>, amount=<Amount>, base=<Base>, olds=<Olds>, "
                "ignoreConstructingBuildings=<IgnoreConstructingBuildings>"),
       })

RECORD(GAICommandPickLoad, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1146,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, SideId),
           TEXT("GAICommandPickLoad{id=<Id>"),
       })

RECORD(GAICommandPassCoord, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1171,
       {
           FIELD(1, Curr),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           FIELD(7, State),
           TEXT("GAICommandPassCoord{state=<State>, curr=<Curr>"),
       })

}  // namespace zarn::inline script
