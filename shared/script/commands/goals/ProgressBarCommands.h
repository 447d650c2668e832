#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct ProgressBar;
}

namespace zarn::inline script {

/// Shows the counter of the alliance's newest quest as a bar.
struct GAICommandProgressBar : SideCommand {
    RECORD_CLASS(GAICommandProgressBar)
    int Header{};  // this and the next are ids of texts
    int Hint{};
    int ObjectiveId{};  // on which it stands
    bool ShowValue{};
    bool ValueHint{};
    bool ShowHeader = true;
    bool HideWithCommand{};  // stays until a command hides it
    int Flags{};             // 1: among the side's bars, 2: on the objective; 0: as ObjectiveId says

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    Ref<ProgressBar> MakeBar(int amount) const;
};

/// Shows how two alliances fare with their flags.
struct GAICommandProgressBarFlags : GAICommand {
    RECORD_CLASS(GAICommandProgressBarFlags)
    int Amount{};  // at which one of them wins

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandProgressBarRemove : SideCommand {
    RECORD_CLASS(GAICommandProgressBarRemove)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
