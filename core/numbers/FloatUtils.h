#pragma once
#include <cmath>

namespace zarn {

/// Fractions are compared with a tolerance, which does not itself count as equal.
namespace FloatUtils {

inline constexpr float FLOAT_EPSILON_DEFAULT = 1e-6f;

inline bool IsZeroFloat(float a, float epsilon) { return std::abs(a) < epsilon; }
inline bool IsFloatEqual(float a, float b, float epsilon) { return std::abs(a - b) < epsilon; }

}  // namespace FloatUtils

/// Fractions are compared with a tolerance that still counts as equal.
namespace FloatExtensions {

inline bool IsNearOrEqual(float number1, float number2, float epsilon = FloatUtils::FLOAT_EPSILON_DEFAULT) {
    return std::abs(number1 - number2) <= epsilon;
}
inline bool IsZero(float value) { return IsNearOrEqual(value, 0); }

}  // namespace FloatExtensions
}  // namespace zarn
