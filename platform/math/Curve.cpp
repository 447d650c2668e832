/*
 * Curves and gradients find the key before a time by binary search and blend from it to the next
 * one, so their keys must stand in the order of their times. A share of 0 tells the callers to
 * take the found key alone.
 */
#include "platform/math/Curve.h"

#include <algorithm>

namespace zarn {
namespace {

/// The last key at or before the time, and how far the time lies between it and the next one.
template <class Key>
std::pair<const Key*, float> Locate(const std::vector<Key>& keys, float time) {
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float value, const Key& key) { return value < key.Time; });
    // Past this line key->Time <= time < next->Time, so the division below never meets a zero
    // span. Of several keys at one time the last counts.
    if (next == keys.begin()) return {&keys.front(), 0};
    const Key* key = &*(next - 1);
    if (next == keys.end()) return {key, 0};
    return {key, (time - key->Time) / (next->Time - key->Time)};
}

}  // namespace

AnimationCurve AnimationCurve::Linear(float fromTime, float from, float toTime, float to) {
    // Two points at the same time would divide by zero, so they get level slopes.
    const float slope = toTime == fromTime ? 0 : (to - from) / (toTime - fromTime);
    return {{{fromTime, from, slope, slope}, {toTime, to, slope, slope}}};
}

float AnimationCurve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    const auto [key, t] = Locate(Keys, time);
    // This also covers times outside the keys, so key[1] exists below.
    if (t == 0) return key->Value;

    const Keyframe& next = key[1];
    if (std::isinf(key->OutSlope) || std::isinf(next.InSlope)) return key->Value;
    const float span = next.Time - key->Time, t2 = t * t, t3 = t2 * t;
    // The slopes are per unit of time, hence the factor span. From 0 at time 0 to 4 at time 2 with
    // slopes of 2, time 1 gives 0 + 0.5 + 2 - 0.5 = 2.
    return (2 * t3 - 3 * t2 + 1) * key->Value + (t3 - 2 * t2 + t) * key->OutSlope * span +
           (3 * t2 - 2 * t3) * next.Value + (t3 - t2) * next.InSlope * span;
}

Color Gradient::Evaluate(float time) const {
    Color result;
    if (!Colors.empty()) {
        const auto [key, t] = Locate(Colors, time);
        result = t == 0 ? key->Value : Mix(key->Value, key[1].Value, t);
    }
    result.A = 1;
    if (!Alphas.empty()) {
        const auto [key, t] = Locate(Alphas, time);
        result.A = t == 0 ? key->Alpha : Mix(key->Alpha, key[1].Alpha, t);
    }
    return result;
}

}  // namespace zarn
