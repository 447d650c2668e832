#include "shared/script/commands/ScreenCommands.h"

#include "shared/battle/results/Widget.h"

namespace zarn::inline script {

RECORD(BattleUISwitcherItem, BattleLogic, "com.holmvik.zarn.entities.gai", 3118,
       {
           FIELD(1, Name),
           FIELD(2, Value),
           FIELD(3, HintStringId),
           FIELD(4, NotInteractable),
           TEXT("BattleUISwitcherItem{name='<Name>', value=<Value>, notInteractable=<NotInteractable>, "
                "hintStringId=<HintStringId>}"),
       })

RECORD(BattleUISwitcher, BattleLogic, "com.holmvik.zarn.entities.gai", 3117,
       {
           FIELD(1, Items),
           TEXT("BattleUISwitcher{items.length=<Items:count>}"),
       })

RECORD(GAICommandUISwitcher, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1164,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, UISwitcher),
       })

RECORD(GAICommandGUILayoutReset, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1128,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandLongTapEnable, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1372,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandSelectionClear, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1152,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandSendAnalyticStep, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1175,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, StepId),
           TEXT("GAICommandSendAnalyticsStep{stepId=<StepId>"),
       })

RECORD(GAICommandRaiseSoundEvent, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1399,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, SoundEventReference),
           FIELD(7, X),
           FIELD(8, Y),
           FIELD(9, SoundEventIdentifier),
           TEXT("GAICommandRaiseSoundEvent{xy=[<X>,<Y>], soundEventReference=<SoundEventReference>, "
                "soundEventIdentifier=<SoundEventIdentifier>"),
       })

RECORD(GAICommandDarkenWidget, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1117,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, WidgetName),
           FIELD(7, WidgetNames),
           TEXT("GAICommandDarkenWidget{widgetName=<WidgetName>"),
       })

RECORD(GAICommandDarkenMapArea, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1116,
       {
           GAI_FIELDS(1),
           FIELD(5, H),
           FIELD(6, SideId),
           FIELD(7, W),
           FIELD(8, X),
           FIELD(9, Y),
           TEXT("GAICommandDarkenMapArea{xy=[<X>,<Y>], wh=[<W>,<H>]"),
       })

RECORD(GAICommandDarkenBuUn, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1115,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandScreenDimmer, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1410,
       {
           FIELD(1, Delay),
           FIELD(2, Difficulty),
           FIELD(3, DimEnabled),
           FIELD(4, Enabled),
           FIELD(5, FractSwitch),
           FIELD(6, SideId),
           TEXT("GAICommandScreenDimmer{dimEnabled=<DimEnabled>"),
       })

RECORD(GAICommandMarkBuUn, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1133,
       {
           FIELD(1, Color),
           GAI_FIELDS(2),
           FIELD(6, Id),
           FIELD(7, SideId),
           FIELD(8, Type),
           TEXT("GAICommandMarkBuUn{id=<Id>, color=<Color>, type=<Type>"),
       })

RECORD(GAICommandMarkBuUnRemove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1134,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

RECORD(GAICommandMarkGround, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1135,
       {
           FIELD(1, Angle),
           FIELD(2, Color),
           GAI_FIELDS(3),
           FIELD(7, H),
           FIELD(8, Id),
           FIELD(9, SideId),
           FIELD(10, Type),
           FIELD(11, W),
           FIELD(12, X),
           FIELD(13, Y),
           TEXT("GAICommandMarkGround{xy=[<X>,<Y>], wh=[<W>,<H>], id=<Id>, angle=<Angle>, color=<Color>, "
                "type=<Type>"),
       })

RECORD(GAICommandMarkGroundRemove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1136,
       {
           GAI_FIELDS(1),
           FIELD(5, Id),
           FIELD(6, SideId),
           TEXT("GAICommandMarkGroundRemove{id=<Id>"),
       })

RECORD(GAICommandMarkWidget, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1139,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
           FIELD(6, Type),
           FIELD(7, WidgetName),
           FIELD(8, Widgets),
           TEXT("GAICommandMarkWidget{widgetName=<WidgetName>, type=<Type>, widgets=<Widgets>"),
       })

RECORD(GAICommandProgressBar, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1162,
       {
           GAI_FIELDS(1),
           FIELD(5, Header),
           FIELD(6, Hint),
           FIELD(7, ShowValue),
           FIELD(8, SideId),
           FIELD(9, ValueHint),
           FIELD(10, ObjectiveId),
           FIELD(11, ShowHeader),
           FIELD(12, HideWithCommand),
           FIELD(13, Flags),
           TEXT("GAICommandProgressBar{header=<Header>, hint=<Hint>, objectiveId=<ObjectiveId>, "
                "showValue=<ShowValue>, valueHint=<ValueHint>, showHeader=<ShowHeader>, "
                "hideWithCommand=<HideWithCommand>, flags=<Flags>"),
       })

RECORD(GAICommandProgressBarFlags, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1161,
       {
           FIELD(1, Amount),
           GAI_FIELDS(2),
           FIELD(6, SideId),
           TEXT("GAICommandProgressBarFlags{amount=<Amount>"),
       })

RECORD(GAICommandProgressBarRemove, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1377,
       {
           GAI_FIELDS(1),
           FIELD(5, SideId),
       })

}  // namespace zarn::inline script
