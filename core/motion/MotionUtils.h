#pragma once
#include <functional>

#include "platform/motion/ValueTween.h"
#include "platform/tasks/Task.h"
#include "platform/ui/graphics/ShineEffect.h"
#include "platform/ui/graphics/UiParticles.h"

// What views do around their animations. The wait for a tween is Tween::Ended.

namespace zarn {

/// Moves the band of light from where it is.
Ref<Tween> DOShine(ShineEffect& shine, float endValue, Seconds duration);

/// Calls the action when the game time has passed; not when the wait is cancelled.
Task<> DelayedInvokeAsync(std::function<void()> action, int millisecondsDelay, CancellationToken token = {});
/// Calls the action in any case: at once when the wait is cancelled, which is then passed on.
Task<> LosslessDelayedInvokeAsync(std::function<void()> action, int millisecondsDelay,
                                  CancellationToken token = {});

/// Shows an effect for one play-through. Its object is active meanwhile, and inactive afterwards, also when
/// the token is cancelled; that simply ends the effect.
Task<> ActiveAndPlayAsync(UiParticles& particles, CancellationToken token = {});

}  // namespace zarn
