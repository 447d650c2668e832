/*
 * Describes script commands to the authors who edit them: a constant table gives each listed class
 * its title, colour, placement and a pattern for a line of text. KindOf leads from a command to
 * its row by class name, and SummaryOf fills the pattern with the command's fields. FormFor may
 * swap the pattern by what the command holds, FindField and NumberOf read members through the
 * record type, and kNamers turns numbers into words. What no namer handles is left to ExpandText.
 * Nothing here changes a command.
 */
#include "client/tools/script/CommandKinds.h"

#include <map>

#include "client/battle/input/layouts/UIBattleAbstractLayout.h"
#include "client/battle/tutorial/FinishConditions.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/tools/script/GAIEditorHelper.h"
#include "shared/script/commands/tutorial/BuildingConditions.h"
#include "shared/script/commands/view/DialogCommands.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::tools {
namespace {

// Many rows share this palette, so a change to one colour can recolour a whole family of commands.
// kUnknown, close to black, is used by no row of kKinds and so marks out a command that has none.
constexpr Color kPlain{0.8f, 0.8f, 0.8f}, kWhite{1, 1, 1}, kGrey{0.5f, 0.5f, 0.5f},
    kUnknown{0.1f, 0.1f, 0.1f};
// kLoop goes beyond loops: jumps and markup have it, and so do Dialog and TalkingHead. Look up the
// uses in kKinds before changing a colour for the sake of its name.
constexpr Color kLoop{1, 0, 1}, kGoal{0.4f, 1, 0.4f}, kAttack{1, 0.2f, 0}, kTroops{1, 0.5f, 0};
constexpr Color kWay{0.6f, 0.6f, 1}, kSite{1, 0.92156863f, 0.015686275f};
// kCondition marks the TutorialFinishCondition rows, and BuildingHideFromList besides; the other
// rows whose class starts with Tutorial have kTutorial.
constexpr Color kCondition{0, 0.7f, 0}, kTutorial{0, 0.5f, 0.3f};

// KindOf cuts this off by its length alone, ten characters. Hence a Class in kKinds is written
// without it: TroopMove for GAICommandTroopMove.
constexpr std::string_view kCommandPrefix = "GAICommand";
// Names for the bare bool in the rows. It is independent of Place: Route is on the map although a
// new one is told of no cell, while PickUnits is not on the map although it is given an area.
constexpr bool kOnMap = true, kInList = false;

using enum Owner;
using enum Placement;

// It stands outside kKinds, so AllCommandKinds does not offer it. Its empty Summary gives an empty
// text, unless FormFor picks a pattern by the command's class. None and Nowhere can stand bare
// because Owner and Placement share no enumerator name; with a shared one the using declarations
// above would no longer compile.
constexpr CommandKind kUnknownKind{"", "Unknown Command", kUnknown, None, kInList, Nowhere, ""};

// A class without a row here is shown as Unknown Command. Class must be unique, since KindOf keeps
// the first of two equal ones. In a Summary a bare field such as Id is filled in by ExpandText,
// while Type:RouteType goes through the namer after the colon. A member written with a namer must
// exist in the class and hold a number, because SummaryOf reads it with NumberOf; the compiler
// checks neither.
constexpr CommandKind kKinds[] = {
    // Flow, counters, selections, quests, victory and defeat
    {"AliveAllianceWin", "Alive Alliance Win", kGrey, None, kInList, Nowhere, "Switch Off: <SwitchOff>"},
    {"ChanceJump", "Chance Jump", kLoop, Side, kInList, Nowhere,
     "Total: <TotalChance>, Marks: <Values:count>"},
    {"Counter", "Counter", kPlain, Side, kInList, Nowhere, "Id: <Id>, BU: <BuUn>, T: <Type>, St: <Subtype>"},
    {"CounterInc", "Counter Inc", kPlain, Side, kInList, Nowhere, "Id: <Id>, Inc: <Inc>"},
    {"CounterJump", "Counter Jump", kLoop, Side, kInList, Nowhere,
     "Id: <IdCounter>, Marks: <Values:count>, Exact: <ExactCountMatch>"},
    {"DeployMode", "Deploy Mode", kPlain, Side, kInList, Nowhere, "Time: <Time>"},
    {"FlagJumpCancel", "Flag Jump Cancel", kLoop, None, kOnMap, Cell, "Coo: (<X>;<Y>)"},
    {"FlagJump", "Flag Jump", kLoop, None, kOnMap, Cell, "Coo: (<X>;<Y>), Sides: <Sides:count>"},
    {"GroupSetBegin", "Group Set Begin", kWhite, None, kInList, Nowhere, ""},
    {"GroupSetEnd", "Group Set End", kWhite, None, kInList, Nowhere, ""},
    {"LoopEnd", "Loop End Set", kLoop, None, kInList, Nowhere, "Repeat count: <Count> times"},
    {"LoopStart", "Loop Start Set", kLoop, None, kInList, Nowhere, ""},
    {"Lost", "Lost Condition", kGoal, Side, kInList, Nowhere, "Cond: <Condition>, Am: <Amount>"},
    {"Markup", "Markup", kLoop, None, kInList, Nowhere, "Id: <Id>, Mult: <Multiple>"},
    {"MarkupEnd", "Markup End", kLoop, None, kInList, Nowhere, "Id: <Id>"},
    {"ObjectiveAdd", "Objective Add", kGoal, Side, kInList, Nowhere,
     "Id: <Id>, T: <Type>, StrId: <StringId>, Dlg: <ShowDialog>"},
    {"ObjectiveChange", "Objective Change", kGoal, Side, kInList, Nowhere,
     "Id: <Id>, State: <State>, Dlg: <ShowDialog>"},
    {"PassCoord", "Pass Coordinate", kPlain, Side, kInList, Nowhere, "St: <State>, Curr: <Curr>"},
    {"PickAmountToCounter", "Pick Amount To Counter", kPlain, Side, kInList, Nowhere, "Id: <Id>"},
    {"PickBuildings", "Pick Buildings Set", kPlain, Base, kInList, Area,
     "Id: <Id>, B: <Base>, T: <Type>, St: <Subtype>, Am: <Amount>, Olds: <Olds>, IgnCon: "
     "<IgnoreConstructingBuildings> Coo: (<X>;<Y> <W>x<H>)"},
    {"PickLoad", "Pick Load", kPlain, Side, kInList, Nowhere, "Id: <Id>"},
    {"PickUnits", "Pick Units Set", kPlain, Base, kInList, Area,
     "Id: <Id>, B: <Base>, T: <Type>, St: <Subtype>, Am: <Amount>, Olds: <Olds>, M: <Mode> Coo: (<X>;<Y> "
     "<W>x<H>)"},
    {"QuestCancel", "Quest Cancel", kGoal, Side, kInList, Nowhere, "Id: <Id>"},
    {"Quest", "Quest Set", kGoal, Side, kInList, Nowhere,
     "Mi: <Mission>, Id: <Id>, Obl: <Obligatory>, GoTo: <Gomarkup>, GoF: <Gofail>, GoOn: <Goon>, Am: "
     "<Amount>, Ti: <Timer>, Coo: (<X>;<Y>), Re: <Repeatable>"},
    {"RandomJump", "Random Jump", kLoop, Side, kInList, Nowhere, "From: <IdFrom>, To: <IdTo>"},
    {"Settings", "Settings", kPlain, Side, kInList, Nowhere, "Win: <WinDelay>"},
    {"Timer", "Timer Set", kPlain, Side, kInList, Nowhere,
     "Mark: <Uptomark>, T: <Tick>, StrId: <StringId>, Color: <Color>, Hide: <Hidden>"},
    {"TrainingUnitsToCounter", "Training Units To Counter", kPlain, Side, kInList, Nowhere,
     "Id: <CounterId>, T: <Type>, St: <Subtype>"},
    {"TriggerJump", "Trigger Jump", kLoop, Side, kInList, Nowhere, "Id: <IdTrigger>, Marks: <Values:count>"},
    {"WinCondition", "Win Condition", kGoal, Side, kInList, Nowhere, "Cond: <Condition>, Am: <Amount>"},

    // Bot bases, routes and orders
    {"ArmyConditional", "Army Conditional", kTroops, Base, kInList, Nowhere,
     "B: <Base>, T: <Type>, St: <Subtype>, Am: <Amount>, Units: <Units:count>"},
    {"ArmySet", "Army Set", kTroops, Base, kInList, Nowhere,
     "B: <Base>, Int: <Interval>, Units: <Units:count>"},
    {"AssemblyPointSet", "Assembly Point Set", kWay, Side, kOnMap, Nowhere, "Coo: (<X>;<Y>)"},
    {"AttackSet", "Attack Set", kAttack, Base, kInList, Nowhere,
     "B: <Base>, Int: <Interval>, T: <Type:AttackType>"},
    {"BotChestsCapture", "Bot Chests Capture", kPlain, None, kInList, Nowhere, "T: <BotChestsInteraction>"},
    {"Domination", "Domination", kGoal, Side, kInList, Nowhere, "Dom: <Domination:No>, GoTo: <Gomarkup>"},
    {"GatherArea", "Gather Area Set", kWay, Side, kOnMap, Area,
     "Zone: (<X:D2>;<Y:D2>, <W>x<H>), T: <Type>, St: <Subtype>"},
    {"GatherPoint", "Gather Point Set", kWay, Base, kOnMap, Cell, "B: <Base>, Coo: (<X>;<Y>)"},
    {"PassBuildings", "Pass Buildings", kPlain, Base, kInList, SideTo,
     "B: <BaseFrom>, To: <SideTo>/<BaseTo>, Picked: <Picked>"},
    {"PassUnits", "Pass Units", kPlain, Base, kInList, SideTo,
     "B: <BaseFrom>, To: <SideTo>/<BaseTo>, Picked: <Picked>"},
    {"ResetActiveAbilityCooldown", "Reset Active Ability CD", kPlain, Side, kInList, Nowhere, ""},
    {"Route", "Route", kWay, Base, kOnMap, Nowhere,
     "B: <Base>, T: <Type:RouteType>, Sp: <Speed>, Tr: <Trooped>, Ign:<Ignore>, C:<Corners>"},
    {"SpawnSet", "Spawn Set", kWay, Side, kOnMap, Nowhere, "Coo: (<X>;<Y>), Rad: <Radius>"},
    {"SpecMode", "Spec Mode", kPlain, Side, kInList, Nowhere, "Act: <Act>"},
    {"SquadZone", "Squad Zone", kWay, Side, kOnMap, Way,
     "T: <Type>, Coo: (<X>;<Y> <W>x<H>), To: (<Dx>;<Dy>), <Orient>°"},
    {"TroopAttack", "Troop Attack", kAttack, Side, kInList, Nowhere, "Pick: <PickIdToAttack>"},
    {"TroopCute", "Troop Cute Set", kTroops, Base, kOnMap, Way,
     "B: <Base>, Coo: (<X>;<Y> <W>x<H>), To: (<Dx>;<Dy>), Units: <Units:count>, Car: <Caravan>"},
    {"TroopDropArena", "Troop Drop Arena", kTroops, Base, kOnMap, Nowhere, "B: <Base>, Units: <Units:count>"},
    {"TroopDrop", "Troop Drop Set", kTroops, Base, kOnMap, Cell,
     "B: <Base>, Coo: (<X>;<Y>), Ch: <ChaseRadius>, Eng: <Engageable>"},
    {"TroopEvacuate", "Troop Evacuate", kGoal, Side, kOnMap, Area, "Coo: (<X>;<Y> <W>x<H>), Rem: <Remove>"},
    {"TroopMove", "Troop Move", kTroops, Base, kOnMap, Cell, "B: <Base>, Coo: (<X>;<Y>), F: <Forced>"},
    {"TroopPlayAnimation", "Troop Play Animation", kPlain, Side, kInList, Nowhere,
     "T: <AnimationType>, Mov: <IsMoving>, Mult: <Multiplier>"},
    {"UnitAssaultMoveDisable", "Unit Assault Move Disable", kTutorial, None, kInList, Nowhere, ""},
    {"UnitForcedMoveDisable", "Unit Forced Move Disable", kTutorial, None, kInList, Nowhere, ""},

    // Buildings, what stands on the map, and supplies
    {"BonusChest", "Bonus Chest", kGoal, None, kOnMap, Cell,
     "T: <Type>, Coo: (<X>;<Y>), Rad: <Radius>, G: <Gold>, L: <Lumber>, M: <Mana>"},
    {"BoostAdd", "Boost Add", kPlain, Side, kInList, Nowhere,
     "Boost: <BoostId>, Cnt: <Count>, Act:<Activate>"},
    {"BuildingHideFromList", "Building Hide From List", kCondition, Side, kInList, Nowhere,
     "TypeIds: <TypeIds>"},
    {"BuildingNeutral", "Building Neutral Set", kSite, Side, kOnMap, Building,
     "T: <TypeId>, Coo: (<X:D2>;<Y:D2>, <Angle>°), N: <TypeId:Building>"},
    {"Building", "Building Set", kSite, Base, kOnMap, Cell,
     "B: <Base>, T: <TypeId>, L: <Level>, Coo: (<X:D2>;<Y:D2>, <Angle>°), S: <State>, N: <TypeId:Building>"},
    {"BuildingSetRestrict", "Building Set Restrict", kSite, Side, kOnMap, Area, "Coo: (<X>;<Y> <W>x<H>)"},
    {"CheckPoint", "Check Point", kGoal, None, kOnMap, Cell,
     "Type: <Type>, Coo: (<X>;<Y>), Time: <Time>, Rad: <Radius>, Occ: <Occupation>, Base: <Base>, St: "
     "<UnState>, Jump: <JumpSide1>/<JumpSide2>/<JumpSide3>/<JumpSide4>"},
    {"ConstructionSchedule", "Construction Schedule", kSite, Base, kInList, Nowhere,
     "B: <Base>, Int: <Interval>, S: <State>, T: <Tick>, Dam: <DamageDelay>"},
    {"Construction", "Construction Set", kSite, Base, kOnMap, Building,
     "B: <Base>, T: <TypeId>, L: <Level>, Coo: (<X:D2>;<Y:D2>, <Angle>°), S: <State>, Tick: <Tick>, N: "
     "<TypeId:Building>"},
    {"DamageReduce", "Damage Reduce", kPlain, Side, kInList, Nowhere, "Values: <Values:count>"},
    {"Explosion", "Explosion", kAttack, Side, kOnMap, Cell, "W: <Weapon>, Coo: (<X>;<Y>)"},
    {"FogOpener", "Fog Opener", kWay, Side, kOnMap, Area, "Coo: (<X>;<Y> <W>x<H>), T: <Tick>"},
    {"FogOpenerRemove", "Fog Opener Remove", kWay, Side, kInList, Cell, "Coo: (<X>;<Y>)"},
    {"Gold", "Resources Set", kPlain, Side, kInList, Nowhere,
     "G: <Gold>, L: <Lumber>, M: <Mana>, H: <HeroEnergy>"},
    {"GoldMine", "Gold Mine Set", kSite, Side, kOnMap, Building,
     "Coo: (<X:D2>;<Y:D2>, <Angle>°), Res: <Resources>"},
    {"Health", "Health", kPlain, Side, kInList, Nowhere, "H: <Health>%"},
    {"MineField", "Mine Field", kAttack, Side, kOnMap, Area, "T: <TypeId>, Coo: (<X>;<Y> <W>x<H>)"},
    {"NuclearStrike", "Nuclear Strike", kAttack, Side, kOnMap, Cell, "Coo: (<X>;<Y>)"},
    {"Scroll", "Scroll", kPlain, None, kOnMap, Units,
     "Scroll: <ScrollId>, Cnt: <Count>, Act: <Activate>, Coo: (<X>;<Y>)"},
    {"SetUnitsHiringEnabled", "Set Units Hiring Enabled", kPlain, Side, kInList, Nowhere,
     "On: <HiringEnabled>, T: <HiringType>"},
    {"TrainAcceleration", "Train Acceleration", kPlain, Side, kInList, Nowhere, "Values: <Values:count>"},
    {"Wall", "Wall Set", kSite, Base, kOnMap, Area, "B: <Base>, T: <TypeId>, Coo: (<X>;<Y> <W>x<H>)"},
    {"Flag", "Flag", kGoal, None, kOnMap, Cell,
     "T: <TypeId>, Coo: (<X>;<Y>), G: <Gold>, L: <Lumber>, Int: <Interval>, Cnt: <IncrementCounters:count>"},

    // The camera, the screen and tutorials
    {"CameraRestore", "Camera Restore", kTutorial, Side, kInList, Nowhere, "Dur: <Duration>"},
    {"CameraSave", "Camera Save", kTutorial, Side, kInList, Nowhere, ""},
    {"CameraSet", "Camera Set", kTutorial, Side, kOnMap, Cell,
     "Coo: (<X>;<Y>, <RotationY>°), Dist: <Distance>, Dur: <Duration>"},
    {"CameraTranslateDisable", "Camera Translate Disable", kTutorial, Side, kOnMap, Nowhere, ""},
    {"ChainedDialog", "Chained Dialog", kGoal, None, kInList, Nowhere, "Dialogs: <Dialogs:count>"},
    {"DarkenBuUn", "Darken Bu Un", kTutorial, None, kInList, Nowhere, ""},
    {"DarkenMapArea", "Darken Map Area", kTutorial, Side, kOnMap, Area, "Coo: (<X>;<Y> <W>x<H>)"},
    {"DarkenWidget", "Darken Widget", kTutorial, Side, kInList, Nowhere,
     "W: <WidgetName> <WidgetNames:count>"},
    {"Dialog", "Dialog", kLoop, Side, kInList, Nowhere,
     "T: <Type:DialogType>, F: <Face>, StrId: <StringId>, HId: <HeaderId>"},
    {"GUILayoutReset", "GUI Layout Reset", kTutorial, None, kInList, Nowhere, ""},
    {"LongTapEnable", "Long Tap Enable", kTutorial, Side, kInList, Nowhere, ""},
    {"MarkBuUn", "Mark Bu Un", kTutorial, Side, kInList, Nowhere, "Id: <Id>, T: <Type>, C: <Color>"},
    {"MarkBuUnRemove", "Mark Bu Un Remove", kTutorial, Side, kInList, Nowhere, ""},
    {"MarkGround", "Mark Ground", kTutorial, Side, kOnMap, Cell,
     "Id: <Id>, T: <Type>, C: <Color>, Coo: (<X>;<Y> <W>x<H>, <Angle>°)"},
    {"MarkGroundRemove", "Mark Ground Remove", kTutorial, Side, kInList, Nowhere, "Id: <Id>"},
    {"MarkWidget", "Mark Widget", kTutorial, Side, kInList, Nowhere,
     "T: <Type>, W: <WidgetName> <Widgets:count>"},
    {"ProgressBar", "Progress Bar", kGoal, Side, kInList, Nowhere,
     "HId: <Header>, Hint: <Hint>, Obj: <ObjectiveId>, F: <Flags>"},
    {"ProgressBarFlags", "Progress Bar Flags", kGoal, Side, kInList, Nowhere, "Am: <Amount>"},
    {"ProgressBarRemove", "Progress Bar Remove", kGoal, Side, kInList, Nowhere, ""},
    {"SelectionClear", "Selection Clear", kTutorial, None, kInList, Nowhere, ""},
    {"SendAnalyticStep", "Send Analytic Step", kPlain, Analysts, kInList, Nowhere, "StepId: <StepId>"},
    {"TalkingHead", "Talking Head", kLoop, Side, kInList, Nowhere,
     "StrId: <MessageStringId>, NId: <SenderNameStringId>, Pause: <PauseLogic>"},
    {"TutorialBegin", "Tutorial Begin", kTutorial, None, kInList, Nowhere,
     "Id: <Id>, Dur: <Duration>, GoTo: <Gotomark>, GoT: <GotoTimeoutMark>"},
    {"TutorialCheckBuildingSelection", "Tutorial Check Building Selection", kTutorial, None, kInList, Nowhere,
     ""},
    {"TutorialCheckBuildingSetToPosition", "Tutorial Check Building Set To Position", kTutorial, Side, kOnMap,
     Area, "Coo: (<X>;<Y> <W>x<H>)"},
    {"TutorialCheckCameraOutsideRect", "Tutorial Check Camera Outside Rect", kTutorial, Side, kOnMap, Area,
     "Coo: (<X>;<Y> <W>x<H>)"},
    {"TutorialCheckMinedArea", "Tutorial Check Mined Area", kTutorial, Side, kOnMap, Area,
     "Coo: (<X>;<Y> <W>x<H>), Fill: <Filling>"},
    {"TutorialCheckObjectivesWindow", "Tutorial Check Objectives Window", kTutorial, None, kInList, Nowhere,
     "Act: <Active>"},
    {"TutorialCheckSelectedMine", "Tutorial Check Selected Mine", kTutorial, Side, kInList, Nowhere,
     "T: <TypeId>"},
    {"TutorialCheckUnitsSelection", "Tutorial Check Units Selection", kTutorial, None, kInList, Nowhere,
     "Count: <Count>, Exact: <ExactCountMatch>"},
    {"TutorialEnd", "Tutorial End", kTutorial, None, kInList, Nowhere, ""},
    {"TutorialFinishConditionBuildingBuild", "Tutorial Finish Building Build", kCondition, None, kInList,
     Nowhere, "T: <TypeId>, Coo: (<X>;<Y> <W>x<H>)"},
    {"TutorialFinishConditionBuildingHealth", "Tutorial Finish Building Health", kCondition, None, kInList,
     Nowhere, "H: <Health>%"},
    {"TutorialFinishConditionBuildingLevel", "Tutorial Finish Building Level", kCondition, None, kInList,
     Nowhere, "L: <Level>"},
    {"TutorialFinishConditionBuildingRepair", "Tutorial Finish Building Repair", kCondition, None, kInList,
     Nowhere, ""},
    {"TutorialFinishConditionBuyUnitCount", "Tutorial Finish Buy Unit Count", kCondition, None, kInList,
     Nowhere, "TypeId: <UnitTypeId> Count: <Count>"},
    {"TutorialFinishConditionClickIndicator", "Tutorial Finish Click Indicator", kCondition, None, kInList,
     Nowhere, "Type: <Type:Indicator>"},
    {"TutorialFinishConditionDemining", "Tutorial Finish Demining", kCondition, None, kInList, Nowhere, ""},
    {"TutorialFinishConditionForced", "Tutorial Finish Forced", kCondition, None, kInList, Nowhere,
     "Id: <TutorialId>, GoTo: <GoToMarkup>"},
    {"TutorialFinishConditionHeroActiveAbility", "Tutorial Finish Hero Active Ability", kCondition, None,
     kInList, Nowhere, ""},
    {"TutorialFinishConditionHeroPassiveAbility", "Tutorial Finish Hero Active Passive Activated", kCondition,
     None, kInList, Nowhere, ""},
    {"TutorialFinishConditionMining", "Tutorial Finish Mining", kCondition, None, kInList, Nowhere, ""},
    {"TutorialFinishConditionObjectivesWindow", "Tutorial Finish Objectives Window", kCondition, None,
     kInList, Nowhere, "Act: <Active>"},
    {"TutorialFinishConditionRallyPointSet", "Tutorial Finish Rally Point Set", kCondition, None, kInList,
     Nowhere, ""},
    {"TutorialFinishConditionScrollApply", "Tutorial Finish Scroll Apply", kCondition, None, kInList, Nowhere,
     "T: <TypeId>"},
    {"TutorialFinishConditionSendAIComm", "Tutorial Finish Send AI Comm", kCondition, None, kInList, Nowhere,
     "T: <Type:Order>"},
    {"TutorialFinishConditionSuperWeaponUnavailable", "Tutorial Finish Super Weapon Unavailable", kCondition,
     None, kInList, Nowhere, ""},
    {"TutorialFinishConditionTrue", "Tutorial Finish True", kCondition, None, kInList, Nowhere, ""},
    {"TutorialFinishConditionUnitBombersTargeting", "Tutorial Finish Unit Bombers Targeting", kCondition,
     Side, kOnMap, Nowhere, ""},
    {"TutorialFinishConditionUnitGroupSet", "Tutorial Finish Unit Group Set", kCondition, None, kInList,
     Nowhere, "Group: <GroupIndex>, Count: <Count>, Exact: <ExactCountMatch>"},
    {"TutorialFinishConditionUnitOrdered", "Tutorial Finish Unit Ordered", kCondition, None, kInList, Nowhere,
     "T: <TypeId>"},
    {"TutorialFinishConditionUnitsHealth", "Tutorial Finish Units Health", kCondition, None, kInList, Nowhere,
     "H: <Percent>%, Gr: <CheckIfGreater>"},
    {"TutorialFinishConditionUnitsMoved", "Tutorial Finish Units Moved", kCondition, Side, kOnMap, Area,
     "Coo: (<X>;<Y> <W>x<H>)"},
    {"TutorialFinishConditionUnitsSelected", "Tutorial Finish Units Selected", kCondition, None, kInList,
     Nowhere, "Count: <Count>, Exact: <ExactCountMatch>"},
    {"TutorialFinishConditionUnitsSpec", "Tutorial Finish Units Spec", kCondition, None, kInList, Nowhere,
     "St: <State>"},
    {"TutorialHint", "Tutorial Hint", kTutorial, Side, kInList, Nowhere, "StrId: <StringId>, Y: <PositionY>"},
    {"TutorialItem", "Tutorial Item", kTutorial, Side, kInList, Nowhere, "Layout: <Layout:Layout>"},
    {"TutorialPause", "Tutorial Pause", kTutorial, Side, kInList, Nowhere, ""},
    {"UISwitcher", "UI Switcher", kTutorial, Side, kInList, Switcher, ""},
};

/// What stands in a summary for a number: `<Type:RouteType>`.
using Namer = std::string (*)(int value);

// Makes one plain function for each enum, so that kNamers can hold them as pointers beside its
// lambdas. The cast checks nothing: a number outside the enum reaches EnumText as it is.
template <class Enum>
std::string NameIn(int value) {
    return EnumText(static_cast<Enum>(value));
}

// The number is the wire id of a message class. An id that no message record has is written as the
// bare number, so the summary still tells which one was set.
std::string NameOfOrder(int messageType) {
    const RecordType* const order = RecordType::FindById(Wire::Message, messageType);
    return order ? std::string(order->Name) : std::to_string(messageType);
}

// Keys are the words after the colon in a summary. D2 pads to two digits with the sign on top: 5
// gives 05 and -5 gives -05, as the width of 3 counts the minus. A key called count would take
// Values:count away from ExpandText, and an empty key would catch each part without a form, so
// neither may be added. The map is filled during static initialisation, so SummaryOf must not be
// called from the static initialisers of other files.
const std::map<std::string_view, Namer> kNamers{
    {"D2", [](int value) { return value < 0 ? fmt::format("{:03}", value) : fmt::format("{:02}", value); }},
    {"No", [](int value) { return std::string(value == 0 ? "Yes" : "No"); }},
    {"AttackType",
     [](int value) {
         return std::string(GAIEditorHelper::GetAttackTypeName(value).value_or("Unknown name"));
     }},
    {"RouteType", [](int value) { return std::string(GAIEditorHelper::GetRouteTypeEng(value)); }},
    {"DialogType", &NameIn<GUIBattleDialogType>},
    {"DialogFlags",
     [](int value) { return value == 0 ? "0" : EnumText(static_cast<GUIBattleDialogFlags>(value)); }},
    {"FeedColor", &NameIn<InfoFeedColor>},
    {"FeedIcon", &NameIn<InfoFeedIcon>},
    {"Indicator", &NameIn<view::TopHeaderIndicatorType>},
    {"Layout", &NameIn<view::GUIBattleLayoutType>},
    {"Order", &NameOfOrder},
    {"Building", [](int) { return std::string("Unknown name"); }},  // the type alone does not say whose it is
};

/// Some show more or less of a command, as its fields say.
std::string_view FormFor(const CommandKind& kind, const GAICommand& command) {
    // The command's class and fields decide first; kind.Summary is used when no case below
    // applies. Apart from that, the views returned point at string literals, so they outlive the
    // call.
    if (const auto* dialog = dynamic_cast<const GAICommandDialog*>(&command)) {
        switch (static_cast<GUIBattleDialogType>(dialog->Type)) {
            case GUIBattleDialogType::InformationFeed:
                // Face and HeaderId are left out, and colour, icon and flags come in. The closing
                // square bracket follows the last field, so SummaryOf handles it as a part of its
                // own.
                return "T: <Type:DialogType>, StrId: <StringId>, C: <Color:FeedColor>, I: <Icon:FeedIcon>, "
                       "F: [<Flags:DialogFlags>]";
            case GUIBattleDialogType::PopupDialog:
                return "T: <Type:DialogType>, StrId: <StringId>, HId: <HeaderId>";
            // With no later case fitting, these types get the Summary of their row, which shows
            // Face as well.
            default:
                break;
        }
    }
    // Without a list there is nothing to count, so the pattern ends after its label and the row's
    // Dialogs:count is not tried.
    const auto* speech = dynamic_cast<const GAICommandChainedDialog*>(&command);
    if (speech && !speech->Dialogs) return "Dialogs: ";
    // With SpecifyType unset, UnitTypeId is dropped from the text and the count alone remains.
    const auto* purchase = dynamic_cast<const GAICommandTutorialFinishConditionBuyUnitCount*>(&command);
    return purchase && !purchase->SpecifyType ? "Count: <Count>" : kind.Summary;
}

}  // namespace

// The span looks into the constant table, so it may be kept for the whole run, as may references
// to its rows.
std::span<const CommandKind> AllCommandKinds() { return kKinds; }
// KindOf returns this same object when it finds no row, so comparing addresses tells whether a
// command is known.
const CommandKind& UnknownCommandKind() { return kUnknownKind; }

const CommandKind& KindOf(const GAICommand& command) {
    // Built on the first call and then kept; the language makes other threads wait until it is
    // done. Keys are views of the literals in kKinds and values point into that array, so no row
    // is copied.
    static const auto kinds = [] {
        std::map<std::string_view, const CommandKind*> byClass;
        for (const CommandKind& kind : kKinds) byClass.emplace(kind.Class, &kind);
        return byClass;
    }();
    // GAICommandTroopMove becomes TroopMove, which has a row. The prefix itself is not compared,
    // but a record name shorter than its ten characters would make substr throw. GAICommand alone
    // becomes an empty key, which finds nothing.
    const auto found = kinds.find(command.recordType().Name.substr(kCommandPrefix.size()));
    return found == kinds.end() ? kUnknownKind : *found->second;
}

const Row* FindField(const GAICommand& command, std::string_view name) {
    // A row that is no member is passed over even if its name fits, because NumberOf goes on to
    // read the memory that the row describes. Names must match exactly, including case.
    for (const Row& row : command.recordType().Rows) {
        if (row.IsMember() && row.Name == name) return &row;
    }
    return nullptr;
}

// The result is empty just when the class has no such member; a stored zero comes back as 0, so
// callers can tell the two apart.
std::optional<int> NumberOf(const GAICommand& command, std::string_view name) {
    const Row* const field = FindField(command, name);
    if (!field) return std::nullopt;
    const void* const place = PlaceOf(command, *field);
    // The width read has to be that of the stored field, or bytes of its neighbours would get into
    // the number. Small fields are read as signed: a byte with all bits set gives -1, not 255.
    // Whatever is neither Byte nor Short is read as an int, so callers must not ask for a text or
    // a list.
    return field->Type->Form == Wire::Byte    ? As<std::int8_t>(place)
           : field->Type->Form == Wire::Short ? As<std::int16_t>(place)
                                              : As<int>(place);
}

std::string SummaryOf(const CommandKind& kind, const GAICommand& command) {
    std::string text;
    // Each pass takes at least one character off the front, so the loop ends. The check for an
    // empty rest also guards size() - 1 below, which would wrap round at 0.
    for (std::string_view rest = FormFor(kind, command); !rest.empty();) {
        // A part reaches through the next closing bracket, or to the end where none is left: npos
        // then loses to size() - 1, and the + 1 makes it the full length. The pattern of Health
        // thus falls into its label with the field, and a lone percent sign.
        const std::string_view part = rest.substr(0, std::min(rest.find('>'), rest.size() - 1) + 1);
        rest.remove_prefix(part.size());
        // The search for the colon starts at the opening bracket, since labels such as T: have
        // colons of their own. Without a bracket it starts at npos and finds nothing either.
        const std::size_t open = part.find('<'), colon = part.find(':', open);
        // In the pattern of Route, the second part is a comma, a space, T: and a space, then
        // Type:RouteType in brackets. Its size is 21, open is 5 and colon is 10, so the form is
        // the 21 - 10 - 2 = 9 characters from 11 on: RouteType. The 2 takes off the colon and the
        // closing bracket.
        const std::string_view form =
            colon == part.npos ? "" : part.substr(colon + 1, part.size() - colon - 2);
        const auto namer = kNamers.find(form);
        // Taken for parts without a form and for forms such as count that kNamers does not have.
        // The whole part goes on, label included.
        if (namer == kNamers.end()) {
            text += ExpandText(part, command);
            continue;
        }
        // The name lies between bracket and colon, for Route 10 - 5 - 1 = 4 characters: Type.
        // value() throws std::bad_optional_access if the command has no such member, so a misspelt
        // name in a Summary shows up when such a command is described, not when the table is
        // compiled.
        const int value = NumberOf(command, part.substr(open + 1, colon - open - 1)).value();
        // Just the label before the bracket is copied; the namer's words replace the brackets with
        // all that is in them. For GatherArea with X at 5, the first part becomes Zone: (05.
        text += part.substr(0, open);
        text += namer->second(value);
    }
    return text;
}

}  // namespace zarn::tools
