/*
 * Turns played time into a place within a clip and calls the events that playing has passed. Both
 * methods take time as it adds up over rounds: Locate folds it back into the clip, while
 * RaiseEvents needs it unfolded to know how many rounds were crossed. Neither changes the clip.
 */
#include "platform/animation/AnimationClip.h"

#include <cmath>

#include "platform/values/Failures.h"

namespace zarn {
namespace {

// The first receiver that answers true ends the search, so the ones after it don't hear of the
// event.
void Raise(SceneObject& object, const AnimationEvent& event) {
    for (AnimationEventReceiver* receiver : object.GetComponents<AnimationEventReceiver>()) {
        if (receiver->OnAnimationEvent(event)) return;
    }
    throw InvalidOperationException("Nothing on '" + object.Name + "' answers the animation event '" +
                                    event.Function + "'");
}

}  // namespace

// With a length of 1, a time of 1.5 gives 0.5 in a loop and 2 - 1.5 = 0.5 in a ping-pong. The
// remaining modes, Default among them, clamp.
float AnimationClip::Locate(float time, WrapMode wrap) const {
    if (Length <= 0) return 0;
    if (wrap == WrapMode::Loop) return time - std::floor(time / Length) * Length;
    if (wrap == WrapMode::PingPong) {
        const float place = time - std::floor(time / (2 * Length)) * 2 * Length;
        return std::min(place, 2 * Length - place);
    }
    return std::clamp(time, 0.0f, Length);
}

// `from` is left out and `to` is included, so calls that follow on from each other don't repeat an
// event.
void AnimationClip::RaiseEvents(SceneObject& object, float from, float to, WrapMode wrap) const {
    if (Events.empty()) return;
    const bool repeats = (wrap == WrapMode::Loop || wrap == WrapMode::PingPong) && Length > 0;
    // A caller passes a `from` just below 0 to include an event at 0; this keeps the first round
    // from becoming -1.
    const int firstRound = repeats ? std::max(static_cast<int>(std::floor(from / Length)), 0) : 0;
    const int lastRound = repeats ? static_cast<int>(std::floor(to / Length)) : 0;

    std::vector<std::pair<float, AnimationEvent>> due;
    for (int round = firstRound; round <= lastRound; ++round) {
        const float start = Length * static_cast<float>(round);
        const bool turns = wrap == WrapMode::PingPong && round > 0;
        for (const AnimationEvent& event : Events) {
            const float time = start + (turns && round % 2 == 1 ? Length - event.Time : event.Time);
            // What lies at a turning point has been called in the round before.
            if (time > from && time <= to && !(turns && time <= start)) due.emplace_back(time, event);
        }
    }
    // Rounds that run backwards collect their events in falling time, so they are sorted before
    // being called. Events at the same time keep their order.
    std::ranges::stable_sort(due, {}, &std::pair<float, AnimationEvent>::first);
    for (const auto& [time, event] : due) Guarded("An animation event failed", [&] { Raise(object, event); });
}

}  // namespace zarn
