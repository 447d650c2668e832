#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Widget;
}

namespace zarn::inline script {

// Marks that point the player to something.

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
struct GAICommandMarkBuUn : SideCommand {
    RECORD_CLASS(GAICommandMarkBuUn)
    int Id{};
    std::int8_t Color{};  // of GAIMarkColorType
    std::int8_t Type{};   // of GAIMarkUnitType or GAIMarkBuildingType

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandMarkBuUnRemove : SideCommand {
    RECORD_CLASS(GAICommandMarkBuUnRemove)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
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

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandMarkGroundRemove : GAICommand {
    RECORD_CLASS(GAICommandMarkGroundRemove)
    int Id{};

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandMarkWidget : GAICommand {
    RECORD_CLASS(GAICommandMarkWidget)
    Text WidgetName;
    std::int8_t Type{};         // of GAIMarkWidgetType
    List<Ref<Widget>> Widgets;  // when it has members, they count in place of the other two

    bool useNewList() const { return !Widgets.IsEmpty(); }
    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;

 private:
    List<Ref<Widget>> MarkedWidgets() const;
};

}  // namespace zarn::inline script
