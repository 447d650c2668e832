#pragma once
#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/euler_angles.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <numbers>
#include <optional>
#include <string_view>

// Vectors and rotations are those of glm. Space is left-handed: x to the right, y up, z forward.

namespace zarn {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix = glm::mat4;

inline constexpr Vector3 kRight{1, 0, 0};
inline constexpr Vector3 kUp{0, 1, 0};
inline constexpr Vector3 kForward{0, 0, 1};
inline constexpr Quaternion kNoRotation{1, 0, 0, 0};

inline constexpr float kDegreesToRadians = std::numbers::pi_v<float> / 180;
inline constexpr float kRadiansToDegrees = 180 / std::numbers::pi_v<float>;

/// Rotates about z, then x, then y, by degrees.
inline Quaternion FromEuler(Vector3 degrees) {
    const Vector3 half = degrees * kDegreesToRadians;
    return glm::angleAxis(half.y, kUp) * glm::angleAxis(half.x, kRight) * glm::angleAxis(half.z, kForward);
}
/// The angles that FromEuler takes, each from 0 to 360.
Vector3 ToEuler(const Quaternion& rotation);

/// The rotation that turns forward to `direction` and up as near to `up` as it gets; none for a zero
/// direction.
Quaternion LookRotation(Vector3 direction, Vector3 up = kUp);

/// Colours have parts from 0 to 1.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    friend Color operator*(const Color& one, const Color& other) {
        return {one.R * other.R, one.G * other.G, one.B * other.B, one.A * other.A};
    }
    friend bool operator==(const Color&, const Color&) = default;
};

/// A colour as texts write it: "#rgb", "#rrggbb", "#rrggbbaa" or one of a few names.
std::optional<Color> ParseColor(std::string_view text);

/// The value on the way from one to another: exact at both ends, beyond them when `t` lies outside 0 to 1.
inline float Mix(float from, float to, float t) { return std::lerp(from, to, t); }
template <glm::length_t Size>
glm::vec<Size, float> Mix(glm::vec<Size, float> from, const glm::vec<Size, float>& to, float t) {
    for (glm::length_t i = 0; i < Size; ++i) from[i] = Mix(from[i], to[i], t);
    return from;
}
inline Color Mix(const Color& from, const Color& to, float t) {
    return {Mix(from.R, to.R, t), Mix(from.G, to.G, t), Mix(from.B, to.B, t), Mix(from.A, to.A, t)};
}

/// A rectangle from its lower left corner.
struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;

    Vector2 Center() const { return {X + Width / 2, Y + Height / 2}; }
    bool Contains(Vector2 point) const {
        return point.x >= X && point.x < X + Width && point.y >= Y && point.y < Y + Height;
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Ray {
    Vector3 Origin{0};
    Vector3 Direction{kForward};  // of length 1

    Vector3 At(float distance) const { return Origin + Direction * distance; }
};

}  // namespace zarn
