/*
 * Defines the records for twelve tutorial script commands. Five of them begin, end or pause a
 * tutorial or present an item or a hint, and the other seven are checks on things such as a
 * selection, a building's position, the camera or the objectives window. Each record stands alone
 * as a table of numbered members, and eight also carry a TEXT template; the other four, among them
 * the units selection check with its Count and ExactCountMatch, have none. No checking is done
 * here: the records describe only the data that such a command holds.
 */
#include "shared/script/commands/TutorialCommands.h"

namespace zarn::inline script {

// Delay, Difficulty, Enabled and FractSwitch are written out here because Duration takes number 3,
// between Difficulty at 2 and Enabled at 4, and GAI_FIELDS can only cover four numbers in a row.
// The mined area check does the same, with Filling at 4 between Enabled at 3 and FractSwitch at 5.
// The remaining records use the block; in the objectives window check Active is 1, so the block
// starts at 2 and SideId lands on 6 instead of 5. The template names just four members, so a
// changed delay or difficulty won't show through it.
RECORD(GAICommandTutorialBegin, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1300,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, Duration),
           FIELD(4, Enabled),
           FIELD(5, FractSwitch),
           FIELD(6, GotoTimeoutMark),
           FIELD(7, Gotomark),
           FIELD(8, Id),
           FIELD(9, SideId),
           TEXT("GAICommandTutorialBegin{id=<Id>, duration=<Duration>, gotomark=<Gotomark>, "
                "gotoTimeoutMark=<GotoTimeoutMark>"),
       })

RECORD(GAICommandTutorialEnd, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1301,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialItem, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1302,
       {
           GAI_FIELDS(1),
           FIELD(5, Layout),
           FIELD(6, SideId),
           TEXT("GAICommandTutorialItem{layout=<Layout>"),
       })

RECORD(GAICommandTutorialHint, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1303,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, StringId),
           FIELD(7, Pivot),
           FIELD(8, PositionY),
           FIELD(9, VerticalAlignment),
           TEXT("GAICommandTutorialHint{stringId=<StringId>, positionY=<PositionY>, pivot=<Pivot>, "
                "verticalAlignment=<VerticalAlignment>"),
       })

RECORD(GAICommandTutorialPause, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1304,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialCheckBuildingSelection, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1330,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandTutorialCheckBuildingSetToPosition, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm",
       1331,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, W),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandTutorialCheckBuildingSetToPosition{xy=[<X>,<Y>], wh=[<W>,<H>]"),
       })

RECORD(GAICommandTutorialCheckCameraOutsideRect, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1332,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, W),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandTutorialCheckCameraOutsideRect{xy=[<X>,<Y>], wh=[<W>,<H>]"),
       })

RECORD(GAICommandTutorialCheckMinedArea, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1333,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, Enabled),
           FIELD(4, Filling),
           FIELD(5, FractSwitch),
           FIELD(6, H),
           FIELD(7, SideId),
           FIELD(8, W),
           FIELD(9, X),
           FIELD(10, Y),
           TEXT("GAICommandTutorialCheckMinedArea{xy=[<X>,<Y>], wh=[<W>,<H>], filling=<Filling>"),
       })

RECORD(GAICommandTutorialCheckObjectivesWindow, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1334,
       {
           FIELD(1, Active),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandTutorialCheckObjectivesWindow{active=<Active>"),
       })

RECORD(GAICommandTutorialCheckSelectedMine, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1335,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, TypeId),
           TEXT("GAICommandTutorialCheckSelectedMine{typeId=<TypeId>"),
       })

RECORD(GAICommandTutorialCheckUnitsSelection, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1336,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Count),
           FIELD(7, ExactCountMatch),
       })

}  // namespace zarn::inline script
