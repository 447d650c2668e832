#pragma once
#include "shared/script/GAICommand.h"

namespace zarn {

/// Moves the camera to a cell.
struct GAICommandCameraSet : GAICommand {
    RECORD_CLASS(GAICommandCameraSet)
    int X{};
    int Y{};
    int RotationY{};  // degrees
    bool ShortestRotation = true;
    float Distance{};  // 0: the usual one
    int Duration{};    // ticks; 0: at once
    int UiDelay{};     // ticks that the screen waits afterwards
};

/// The same within a tutorial.
struct GAICommandTutorialCameraSet : GAICommand {
    RECORD_CLASS(GAICommandTutorialCameraSet)
    int X{};
    int Y{};
    int RotationY{};  // degrees
    bool ShortestRotation = true;
    float Distance{};  // 0: the usual one
    int Duration{};    // ticks; 0: at once
    int UiDelay{};     // ticks that the screen waits afterwards
};

struct GAICommandCameraSave : GAICommand {
    RECORD_CLASS(GAICommandCameraSave)
};

/// Moves the camera back to where it was saved.
struct GAICommandCameraRestore : GAICommand {
    RECORD_CLASS(GAICommandCameraRestore)
    int Duration{};  // ticks; 0: at once
};

struct GAICommandCameraTranslateDisable : GAICommand {
    RECORD_CLASS(GAICommandCameraTranslateDisable)
};

}  // namespace zarn
