#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// How the side's alliance wins. A later one replaces it.
struct GAICommandWinCondition : SideCommand {
    RECORD_CLASS(GAICommandWinCondition)
    int Condition{};  // of QuestCondition
    int Amount{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Adds a way in which the side's alliance loses.
struct GAICommandLost : SideCommand {
    RECORD_CLASS(GAICommandLost)
    int Condition{};  // of QuestCondition
    int Amount{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Whether the last alliance that is alive wins.
struct GAICommandAliveAllianceWin : GAICommand {
    RECORD_CLASS(GAICommandAliveAllianceWin)
    bool SwitchOff{};

    void execute(Battle& battle) override;
};

struct GAICommandSettings : SideCommand {
    RECORD_CLASS(GAICommandSettings)
    std::int16_t WinDelay{};  // ticks from the decision to the battle's end; 0 for the usual ones
    // Known to peers, used by nothing
    std::int8_t Energy{};
    std::int8_t Cp{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Gives the side time to put its buildings up.
struct GAICommandDeployMode : SideCommand {
    RECORD_CLASS(GAICommandDeployMode)
    std::int16_t Time{};  // ticks; below 1 for the side's usual time

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// How long captures take.
struct GAICommandCaptureTimePercentMultiplier : GAICommand {
    RECORD_CLASS(GAICommandCaptureTimePercentMultiplier)
    int PercentMultiplier{};  // 0: as usual

    void verifyVariablesSideless(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Starts the battle's timer.
struct GAICommandTimer : SideCommand {
    RECORD_CLASS(GAICommandTimer)
    int Uptomark{};  // the markup until which it runs, when Tick is below 1
    int Tick{};      // how long it runs
    int StringId{};
    std::int8_t Color{};
    std::int8_t Hidden{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
