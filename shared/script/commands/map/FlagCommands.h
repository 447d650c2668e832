#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::ecs {
struct IncrementCounterComponent;
}

namespace zarn::inline battle {
struct Coordinate;
}

namespace zarn::inline script {

/// Puts a check point onto the map.
struct GAICommandCheckPoint : GAICommand {
    RECORD_CLASS(GAICommandCheckPoint)
    std::int16_t X{};  // the cell
    std::int16_t Y{};
    std::int8_t Radius{};      // cells around it that will do as well
    std::int8_t Occupation{};  // of OccupationEnum: on land or on water
    std::int8_t Type{};        // of BonusChestTypeEnum
    std::int8_t Model{};
    int Time{};  // ticks that its capture takes

    // Who can capture it
    std::int8_t Base{};     // not 0: only units of that base
    std::int8_t UnState{};  // not 0: only units in that state

    // The markup to call when the side with that id takes it; 0 for none
    int JumpSide1{};
    int JumpSide2{};
    int JumpSide3{};
    int JumpSide4{};

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;

 private:
    Ref<Coordinate> FindPlace(Battle& battle, int x, int y) const;
};

/// Puts a flag onto the map.
struct GAICommandFlag : GAICommand {
    RECORD_CLASS(GAICommandFlag)
    int X{};  // its upper left cell
    int Y{};
    int TypeId{};
    std::int8_t Sight{};  // cells that its owner sees around it
    std::int8_t Taken{};  // 1: the side holds it from the start

    // What it gives
    int Interval{};  // ticks between two payments
    int Gold{};
    int Lumber{};
    int ResourceSetId{};  // above 0: the battle's set in place of the gold and the lumber
    List<Ref<ecs::IncrementCounterComponent>> IncrementCounters;

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
