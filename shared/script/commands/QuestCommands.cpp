#include "shared/script/commands/QuestCommands.h"

namespace zarn::inline script {

RECORD(GAICommandQuest, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1148,
       {
           FIELD(1, Amount),
           GAI_FIELDS(2),
           FIELD(6, Gofail),
           FIELD(7, Gomarkup),
           FIELD(8, Goon),
           FIELD(9, Id),
           FIELD(10, Mission),
           FIELD(11, Obligatory),
           FIELD(12, Repeatable),
           FIELD(13, SideId),
           FIELD(14, Timer),
           FIELD(15, X),
           FIELD(16, Y),
           TEXT("GAICommandQuest{xy=[<X>,<Y>], id=<Id>, mission=<Mission>, obligatory=<Obligatory>, "
                "amount=<Amount>, repeatable=<Repeatable>, timer=<Timer>, gomarkup=<Gomarkup>, "
                "gofail=<Gofail>, goon=<Goon>"),
       })

RECORD(GAICommandQuestCancel, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1149,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, SideId),
           TEXT("GAICommandQuestCancel{id=<Id>"),
       })

RECORD(GAICommandObjectiveAdd, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1141,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, SideId),
           FIELD(7, StringId),
           FIELD(8, Type),
           FIELD(9, ShowDialog),
           TEXT("GAICommandObjectiveAdd{type=<Type>, id=<Id>, stringId=<StringId>, "
                "showDialog=<ShowDialog>"),
       })

RECORD(GAICommandObjectiveChange, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1142,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, SideId),
           FIELD(7, State),
           FIELD(8, ShowDialog),
           TEXT("GAICommandObjectiveChange{state=<State>, id=<Id>, showDialog=<ShowDialog>"),
       })

zarn::ObligatoryEnum GAICommandQuest::ObligatoryEnum() const {
    const bool isKnown = !EnumNames(zarn::ObligatoryEnum{}).NameOf(Obligatory).empty();
    return isKnown ? zarn::ObligatoryEnum(Obligatory) : zarn::ObligatoryEnum::OPTIONAL;
}

}  // namespace zarn::inline script
