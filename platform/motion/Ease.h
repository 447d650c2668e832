#pragma once
#include <memory>

#include "platform/math/Curve.h"
#include "platform/values/Enum.h"

namespace zarn {

/// How a motion spreads over its time. The numbers stand in stored settings.
ENUM(Ease,
     Default,  // the motion's own
     Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
     OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
     InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce,
     InOutBounce,
     Flash,  // to the end and back again several times
     InFlash, OutFlash, InOutFlash)

/// What a motion that names no ease uses.
inline constexpr Ease kDefaultEase = Ease::OutQuad;

/// A named ease or a curve of its own, over times and values from 0 to 1.
class EaseFunction {
 public:
    EaseFunction(Ease ease = Ease::Default);
    EaseFunction(AnimationCurve curve);

    bool IsDefault() const { return !m_named && !m_curve; }
    double operator()(double t) const {
        return m_curve ? m_curve->Evaluate(static_cast<float>(t)) : m_named(t);
    }

 private:
    double (*m_named)(double) = nullptr;
    std::shared_ptr<const AnimationCurve> m_curve;
};

}  // namespace zarn
