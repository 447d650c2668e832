#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Moves the camera to a cell.
struct CameraSetCommand : GAICommand {
    int X{};
    int Y{};
    int RotationY{};  // degrees
    bool ShortestRotation = true;
    float Distance{};  // 0: the usual one
    int Duration{};    // ticks; 0: at once
    int UiDelay{};     // ticks that the screen waits afterwards
};

struct GAICommandCameraSet : CameraSetCommand {
    RECORD_CLASS(GAICommandCameraSet)
};

/// The same within a tutorial.
struct GAICommandTutorialCameraSet : CameraSetCommand {
    RECORD_CLASS(GAICommandTutorialCameraSet)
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

}  // namespace zarn::inline script
