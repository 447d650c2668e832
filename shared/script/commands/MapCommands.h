#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Shows the side a part of the map.
struct GAICommandFogOpener : GAICommand {
    RECORD_CLASS(GAICommandFogOpener)
    int X{};  // the middle of a circle, or the upper left cell of a rectangle
    int Y{};
    int W{};     // the circle's radius
    int H{};     // 0: it is a circle
    int Tick{};  // for how long; -1: until it is removed, 0: it is only uncovered, -2: it is covered again
    bool RevealUnitsInForest{};
    bool HideMapAfterFinish{};  // it is covered again at the end
};

struct GAICommandFogOpenerRemove : GAICommand {
    RECORD_CLASS(GAICommandFogOpenerRemove)
    int X{};
    int Y{};
};

struct GAICommandExplosion : GAICommand {
    RECORD_CLASS(GAICommandExplosion)
    int X{};  // the cell
    int Y{};
    int Weapon{};  // its type
};

struct GAICommandNuclearStrike : GAICommand {
    RECORD_CLASS(GAICommandNuclearStrike)
    int X{};  // the cell
    int Y{};
};

/// Changes the light.
struct GAICommandSunSet : GAICommand {
    RECORD_CLASS(GAICommandSunSet)
    int RotationX{};  // degrees
    int RotationY{};
    int RotationZ{};  // the easing of the change
    float LightIntensity{};
    float ShadowsStrength{};
    Text ColorCode;  // as in HTML
    int MoveDuration{};
};

}  // namespace zarn::inline script
