#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// How the side's alliance wins. A later one replaces it.
struct GAICommandWinCondition : GAICommand {
    RECORD_CLASS(GAICommandWinCondition)
    int Condition{};  // of QuestCondition
    int Amount{};
};

/// Adds a way in which the side's alliance loses.
struct GAICommandLost : GAICommand {
    RECORD_CLASS(GAICommandLost)
    int Condition{};  // of QuestCondition
    int Amount{};
};

/// Whether the last alliance that is alive wins.
struct GAICommandAliveAllianceWin : GAICommand {
    RECORD_CLASS(GAICommandAliveAllianceWin)
    bool SwitchOff{};
};

struct GAICommandSettings : GAICommand {
    RECORD_CLASS(GAICommandSettings)
    std::int16_t WinDelay{};  // ticks from the decision to the battle's end; 0 for the usual ones
    // Known to peers, used by nothing
    std::int8_t Energy{};
    std::int8_t Cp{};
};

/// Gives the side time to put its buildings up.
struct GAICommandDeployMode : GAICommand {
    RECORD_CLASS(GAICommandDeployMode)
    std::int16_t Time{};  // ticks; below 1 for the side's usual time
};

/// How long captures take.
struct GAICommandCaptureTimePercentMultiplier : GAICommand {
    RECORD_CLASS(GAICommandCaptureTimePercentMultiplier)
    int PercentMultiplier{};  // 0: as usual
};

/// Starts the battle's timer.
struct GAICommandTimer : GAICommand {
    RECORD_CLASS(GAICommandTimer)
    int Uptomark{};  // the markup until which it runs, when Tick is below 1
    int Tick{};      // how long it runs
    int StringId{};
    std::int8_t Color{};
    std::int8_t Hidden{};
};

}  // namespace zarn::inline script
