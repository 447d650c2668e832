#pragma once

#include "platform/scene/Component.h"

namespace zarn::view {

/// Tells the animator of an effect to play its end once the time of what it shows is over.
class EffectDelayedDestroyer final : public Component {
 public:
    /// It waits whole seconds, rounded up.
    void StartDelayedDestroy(float tickDelay) { StartRoutine(EndAfter(tickDelay)); }

 private:
    Routine EndAfter(float tickDelay);
};

}  // namespace zarn::view
