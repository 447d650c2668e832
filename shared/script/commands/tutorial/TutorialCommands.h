#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Begins a tutorial. The commands up to its end say what it shows and what the player is to do.
struct GAICommandTutorialBegin : SideCommand {
    RECORD_CLASS(GAICommandTutorialBegin)
    int Id{};
    int Duration{};         // ticks; 0: no limit
    int Gotomark{};         // the markup to call when the player has done it
    int GotoTimeoutMark{};  // and when the time is up

    bool TutorialBegin() const override { return true; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialEnd : SideCommand {
    RECORD_CLASS(GAICommandTutorialEnd)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Names the layout of the screen that the following commands are for.
struct GAICommandTutorialItem : SideCommand {
    RECORD_CLASS(GAICommandTutorialItem)
    int Layout = -1;  // any

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialHint : SideCommand {
    RECORD_CLASS(GAICommandTutorialHint)
    int StringId{};
    int PositionY{};
    int Pivot{};
    int VerticalAlignment = 2;

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialPause : GAICommand {
    RECORD_CLASS(GAICommandTutorialPause)
    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
