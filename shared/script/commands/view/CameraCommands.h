#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Moves the camera to a cell.
struct CameraSetCommand : SideCommand {
    int X{};
    int Y{};
    int RotationY{};  // degrees
    bool ShortestRotation = true;
    float Distance{};  // 0: the usual one
    int Duration{};    // ticks; 0: at once
    int UiDelay{};     // ticks that the screen waits afterwards

    void VerifyFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandCameraSet : CameraSetCommand {
    RECORD_CLASS(GAICommandCameraSet)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// As GAICommandCameraSet, within a tutorial.
struct GAICommandTutorialCameraSet : CameraSetCommand {
    RECORD_CLASS(GAICommandTutorialCameraSet)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandCameraSave : SideCommand {
    RECORD_CLASS(GAICommandCameraSave)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Moves the camera back to where it was saved.
struct GAICommandCameraRestore : SideCommand {
    RECORD_CLASS(GAICommandCameraRestore)
    int Duration{};  // ticks; 0: at once

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandCameraTranslateDisable : SideCommand {
    RECORD_CLASS(GAICommandCameraTranslateDisable)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
