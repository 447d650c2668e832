#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Begins a tutorial. The commands up to its end say what it shows and what the player is to do.
struct GAICommandTutorialBegin : GAICommand {
    RECORD_CLASS(GAICommandTutorialBegin)
    int Id{};
    int Duration{};         // ticks; 0: no limit
    int Gotomark{};         // the markup to call when the player has done it
    int GotoTimeoutMark{};  // and when the time is up
    bool TutorialBegin() const override { return true; }
};

struct GAICommandTutorialEnd : GAICommand {
    RECORD_CLASS(GAICommandTutorialEnd)
};

/// Names the layout of the screen that the following commands are for.
struct GAICommandTutorialItem : GAICommand {
    RECORD_CLASS(GAICommandTutorialItem)
    int Layout = -1;  // any
};

struct GAICommandTutorialHint : GAICommand {
    RECORD_CLASS(GAICommandTutorialHint)
    int StringId{};
    int PositionY{};
    int Pivot{};
    int VerticalAlignment = 2;
};

struct GAICommandTutorialPause : GAICommand {
    RECORD_CLASS(GAICommandTutorialPause)
};

// When the current item is shown

/// The picked building is selected.
struct GAICommandTutorialCheckBuildingSelection : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckBuildingSelection)
};

struct GAICommandTutorialCheckBuildingSetToPosition : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckBuildingSetToPosition)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

struct GAICommandTutorialCheckCameraOutsideRect : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckCameraOutsideRect)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

struct GAICommandTutorialCheckMinedArea : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckMinedArea)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
    std::int8_t Filling{};
};

struct GAICommandTutorialCheckObjectivesWindow : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckObjectivesWindow)
    std::int8_t Active{};  // 0: it is closed
};

struct GAICommandTutorialCheckSelectedMine : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckSelectedMine)
    int TypeId{};
};

/// So many of the picked units are selected.
struct GAICommandTutorialCheckUnitsSelection : GAICommand {
    RECORD_CLASS(GAICommandTutorialCheckUnitsSelection)
    int Count{};
    bool ExactCountMatch{};  // not more of them
};

}  // namespace zarn::inline script
