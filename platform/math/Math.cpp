/*
 * Rotations are turned into angles or built from a direction, and colours are read from text.
 * Input without a clear answer gets a fixed one: no rotation for a direction of nearly no length,
 * z = 0 where angles are ambiguous, and an empty optional for text that is no colour.
 */
#include "platform/math/Math.h"

#include <algorithm>

#include "platform/values/ParseNumber.h"

namespace zarn {

Vector3 ToEuler(const Quaternion& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    // m = Ry * Rx * Rz; glm's matrices are addressed column first.
    const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 angles{std::asin(sinX), 0, 0};
    // Looking straight up or down, y and z turn about the same line and only their combination can
    // be read. Then z stays 0 and y takes it all: the angles 90, 30, 10 come back as about 90, 20,
    // 0.
    if (std::abs(sinX) < 0.99999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {
        angles.y = std::atan2(-m[0][2], m[0][0]);
    }
    angles *= kRadiansToDegrees;
    for (int i = 0; i < 3; ++i) {
        // The arc functions give -180 to 180, so -90 becomes 270 here.
        if (angles[i] < 0) angles[i] += 360;
    }
    return angles;
}

Quaternion LookRotation(Vector3 direction, Vector3 up) {
    const float length = glm::length(direction);
    // Dividing by such a length would give useless or endless numbers.
    if (length < 1e-6f) return kNoRotation;
    const Vector3 forward = direction / length;
    Vector3 right = glm::cross(up, forward);
    if (glm::length(right) < 1e-6f) right = glm::cross(kForward, forward);  // looking along `up`
    // Still zero when both `up` and the direction lie along kForward, so a fixed side is taken.
    if (glm::length(right) < 1e-6f) right = kRight;
    right = glm::normalize(right);
    // The columns are where right, up and forward go. The middle one is computed anew, since `up`
    // need not stand at a right angle to the direction.
    return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

std::optional<Color> ParseColor(std::string_view text) {
    static constexpr std::pair<std::string_view, Color> kNames[] = {{"black", {0, 0, 0}},
                                                                    {"blue", {0, 0, 1}},
                                                                    {"green", {0, 0.5f, 0}},
                                                                    {"grey", {0.5f, 0.5f, 0.5f}},
                                                                    {"lightblue", {0.68f, 0.85f, 0.9f}},
                                                                    {"orange", {1, 0.5f, 0}},
                                                                    {"purple", {0.63f, 0.13f, 0.94f}},
                                                                    {"red", {1, 0, 0}},
                                                                    {"white", {1, 1, 1}},
                                                                    {"yellow", {1, 0.92f, 0.016f}}};
    // Names must match exactly, capitals included.
    if (!text.starts_with('#')) {
        for (const auto& [name, color] : kNames) {
            if (name == text) return color;
        }
        return std::nullopt;
    }
    text.remove_prefix(1);
    const std::optional<unsigned> value = ParseNumber<unsigned>(text, 16);
    if (!value) return std::nullopt;
    // The shift comes before the mask. "#f80" is 0xf80: 15/15 = 1 for red, 8/15 = 0.53 for green
    // and 0 for blue.
    const auto part = [value](int shift, unsigned largest) {
        return static_cast<float>(*value >> shift & largest) / static_cast<float>(largest);
    };
    // The number of digits decides the form, not the value, so leading zeros count. Without digits
    // for alpha it stays 1.
    if (text.size() == 3) return Color{part(8, 15), part(4, 15), part(0, 15)};
    if (text.size() == 6) return Color{part(16, 255), part(8, 255), part(0, 255)};
    if (text.size() == 8) return Color{part(24, 255), part(16, 255), part(8, 255), part(0, 255)};
    return std::nullopt;
}

}  // namespace zarn
