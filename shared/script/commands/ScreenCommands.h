#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Widget;
}

namespace zarn::inline script {

/// Shows, hides or locks one element of the battle's screen.
struct BattleUISwitcherItem : IObject {
    RECORD_CLASS(BattleUISwitcherItem)
    Text Name;
    bool Value{};            // shown
    bool NotInteractable{};  // shown, and answers only with the hint
    int HintStringId{};
};

struct BattleUISwitcher : IObject {
    RECORD_CLASS(BattleUISwitcher)
    Array<Ref<BattleUISwitcherItem>> Items;
};

struct GAICommandUISwitcher : GAICommand {
    RECORD_CLASS(GAICommandUISwitcher)
    Ref<BattleUISwitcher> UISwitcher;
};

struct GAICommandGUILayoutReset : GAICommand {
    RECORD_CLASS(GAICommandGUILayoutReset)
};

struct GAICommandLongTapEnable : GAICommand {
    RECORD_CLASS(GAICommandLongTapEnable)
};

struct GAICommandSelectionClear : GAICommand {
    RECORD_CLASS(GAICommandSelectionClear)
};

struct GAICommandSendAnalyticStep : GAICommand {
    RECORD_CLASS(GAICommandSendAnalyticStep)
    int StepId{};
};

struct GAICommandRaiseSoundEvent : GAICommand {
    RECORD_CLASS(GAICommandRaiseSoundEvent)
    Text SoundEventReference;
    int X{};  // the cell where it sounds
    int Y{};
    int SoundEventIdentifier{};  // 0: nobody needs to know that it was played
};

// Darkens everything else

struct GAICommandDarkenWidget : GAICommand {
    RECORD_CLASS(GAICommandDarkenWidget)
    Text WidgetName;
    List<Text> WidgetNames;  // when it has members, they count in place of WidgetName
    bool useNewList() const { return !WidgetNames.IsEmpty(); }
};

struct GAICommandDarkenMapArea : GAICommand {
    RECORD_CLASS(GAICommandDarkenMapArea)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

/// The picked unit or building stays as it is.
struct GAICommandDarkenBuUn : GAICommand {
    RECORD_CLASS(GAICommandDarkenBuUn)
};

struct GAICommandScreenDimmer : GAICommand {
    RECORD_CLASS(GAICommandScreenDimmer)
    bool DimEnabled{};
};

// Marks something

ENUM(GAIMarkColorType, Default, Red, Green, Yellow)
ENUM(GAIMarkUnitType, SelectUnit, QuestUnit, FingerTap, FingerLongTap, FingerDoubleTap)
ENUM(GAIMarkBuildingType, SelectBuilding = 0, AddProtection = 2, FingerTap = 2, FingerLongTap = 3,
     FingerDoubleTap = 4)
ENUM(GAIMarkGroundType, DestinationArea = 0, EvacuationEdge = 1, ArrivalsEdge = 2, RoutePoint = 3,
     BuildingPlacement = 4, Tournament = 6, GhostChestSmallGround = 7, GhostChestBigGround = 8,
     GhostChestSmallWater = 9, GhostChestBigWater = 10, GhostSummoningStone = 11, FingerTap = 20,
     FingerLongTap = 21, FingerDoubleTap = 22, FingerTapAndMove = 24, FingerTapAndRect = 25,
     DestinationAreaWithoutColor = 26)
ENUM(GAIMarkWidgetType, FingerTap, FingerLongTap, FingerDoubleTap)

/// The picked units and buildings.
struct GAICommandMarkBuUn : GAICommand {
    RECORD_CLASS(GAICommandMarkBuUn)
    int Id{};
    std::int8_t Color{};  // of GAIMarkColorType
    std::int8_t Type{};   // of GAIMarkUnitType or GAIMarkBuildingType
};

struct GAICommandMarkBuUnRemove : GAICommand {
    RECORD_CLASS(GAICommandMarkBuUnRemove)
};

struct GAICommandMarkGround : GAICommand {
    RECORD_CLASS(GAICommandMarkGround)
    int Id{};
    std::int8_t Type{};  // of GAIMarkGroundType
    int X{};             // cells
    int Y{};
    int W{};
    int H{};
    int Angle{};          // degrees
    std::int8_t Color{};  // of GAIMarkColorType
};

struct GAICommandMarkGroundRemove : GAICommand {
    RECORD_CLASS(GAICommandMarkGroundRemove)
    int Id{};
};

struct GAICommandMarkWidget : GAICommand {
    RECORD_CLASS(GAICommandMarkWidget)
    Text WidgetName;
    std::int8_t Type{};         // of GAIMarkWidgetType
    List<Ref<Widget>> Widgets;  // when it has members, they count in place of the other two
    bool useNewList() const { return !Widgets.IsEmpty(); }
};

// Progress bars

/// Shows the side's last counter as a bar.
struct GAICommandProgressBar : GAICommand {
    RECORD_CLASS(GAICommandProgressBar)
    int Header{};  // this and the next are ids of texts
    int Hint{};
    int ObjectiveId{};  // on which it stands
    bool ShowValue{};
    bool ValueHint{};
    bool ShowHeader = true;
    bool HideWithCommand{};  // stays until a command hides it
    int Flags{};             // 1: among the side's bars, 2: on the objective; 0: as ObjectiveId says
};

/// Shows how two alliances fare with their flags.
struct GAICommandProgressBarFlags : GAICommand {
    RECORD_CLASS(GAICommandProgressBarFlags)
    int Amount{};  // at which one of them wins
};

struct GAICommandProgressBarRemove : GAICommand {
    RECORD_CLASS(GAICommandProgressBarRemove)
};

}  // namespace zarn::inline script
