#pragma once
#include <limits>
#include <vector>

#include "platform/math/Math.h"

namespace zarn {

/// A point of a curve, with the slopes at which the curve arrives and leaves. An endless slope makes a step.
struct Keyframe {
    float Time = 0, Value = 0;
    float InSlope = 0, OutSlope = 0;

    static constexpr float kStep = std::numeric_limits<float>::infinity();
};

/// A smooth line through keyframes, which stand in the order of their times. Before the first and behind the
/// last it stays level; without any it is 0.
struct AnimationCurve {
    std::vector<Keyframe> Keys;

    /// A straight line between two points.
    static AnimationCurve Linear(float fromTime, float from, float toTime, float to);
    static AnimationCurve Constant(float value) { return {{{0, value}}}; }

    float Evaluate(float time) const;
    /// The time of the last keyframe.
    float Length() const { return Keys.empty() ? 0 : Keys.back().Time; }
};

/// Colours and alphas that change over a range from 0 to 1, each with keys of its own.
struct Gradient {
    struct ColorKey {
        Color Value;
        float Time = 0;
    };
    struct AlphaKey {
        float Alpha = 1, Time = 0;
    };
    std::vector<ColorKey> Colors;
    std::vector<AlphaKey> Alphas;

    /// White and opaque without keys.
    Color Evaluate(float time) const;
};

}  // namespace zarn
