#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Shows the side a part of the map.
struct GAICommandFogOpener : SideCommand {
    RECORD_CLASS(GAICommandFogOpener)
    int X{};  // the middle of a circle, or the upper left cell of a rectangle
    int Y{};
    int W{};     // the circle's radius
    int H{};     // 0: it is a circle
    int Tick{};  // for how long; -1: until it is removed, 0: it is only uncovered, -2: it is covered again
    bool RevealUnitsInForest{};
    bool HideMapAfterFinish{};  // it is covered again at the end

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    void ChangeExplored(Battle& battle, BattleSide& side, int x, int y) const;
    void KeepOpen(Battle& battle, BattleSide& side, int x, int y) const;
};

struct GAICommandFogOpenerRemove : SideCommand {
    RECORD_CLASS(GAICommandFogOpenerRemove)
    int X{};
    int Y{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Is checked and carried, and has no effect.
struct GAICommandExplosion : SideCommand {
    RECORD_CLASS(GAICommandExplosion)
    int X{};  // the cell
    int Y{};
    int Weapon{};  // its type

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle&, BattleSide&) override {}
};

struct GAICommandNuclearStrike : SideCommand {
    RECORD_CLASS(GAICommandNuclearStrike)
    int X{};  // the cell
    int Y{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
