/*
 * Helpers that tie tweens, delayed actions and particle effects to the game's tasks. The delays
 * differ in what a cancellation does to the action; the effect treats a cancellation as a normal
 * end.
 */
#include "core/motion/MotionUtils.h"

#include "platform/tasks/Waits.h"

namespace zarn {

Ref<Tween> DOShine(ShineEffect& shine, float endValue, Seconds duration) {
    return TweenValue(shine, &ShineEffect::EffectFactor, endValue, duration);
}

Task<> DelayedInvokeAsync(std::function<void()> action, int millisecondsDelay, CancellationToken token) {
    co_await Delay(std::chrono::milliseconds(millisecondsDelay), token);
    action();
}

Task<> LosslessDelayedInvokeAsync(std::function<void()> action, int millisecondsDelay,
                                  CancellationToken token) {
    // Kept until the action has run. If the action itself throws, its failure is passed on instead
    // of the cancellation.
    std::exception_ptr cancellation;
    try {
        co_await Delay(std::chrono::milliseconds(millisecondsDelay), token);
    } catch (const OperationCanceledException&) {
        cancellation = std::current_exception();
    }
    action();
    if (cancellation) std::rethrow_exception(cancellation);
}

Task<> ActiveAndPlayAsync(UiParticles& particles, CancellationToken token) {
    // The effect may be destroyed during the wait. These handles then turn false, which ends the
    // wait and skips the deactivation.
    const Live<UiParticles> effect(&particles);
    const Live<SceneObject> object(&particles.Object());
    object->SetActive(true);
    effect->Play();
    try {
        co_await WaitUntil([effect] { return !effect || !effect->IsAlive(); }, token);
    } catch (const OperationCanceledException&) {
    }
    if (object) object->SetActive(false);
}

}  // namespace zarn
