#pragma once
#include <string>

#include "platform/reactive/Subscription.h"

namespace zarn::view {

/// How a script wants the light.
struct SunSet {
    int RotationX, RotationY;  // degrees
    int Ease;                  // in the script's own numbers
    float LightIntensity, ShadowsStrength;
    std::string ColorCode;  // as in HTML
    int MoveDuration;       // ticks
};

/// Changes the map's sun from how it is now, and keeps it so until the subscription ends.
Subscription MoveSun(const SunSet& target);

}  // namespace zarn::view
