#include "platform/math/Math.h"

#include <algorithm>

namespace zarn {

Vector3 ToEuler(const Quaternion& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    // m = Ry * Rx * Rz; glm's matrices are addressed column first.
    const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 angles{std::asin(sinX), 0, 0};
    if (std::abs(sinX) < 0.99999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {
        angles.y = std::atan2(-m[0][2], m[0][0]);
    }
    angles *= kRadiansToDegrees;
    for (int i = 0; i < 3; ++i) {
        if (angles[i] < 0) angles[i] += 360;
    }
    return angles;
}

Quaternion LookRotation(Vector3 direction, Vector3 up) {
    const float length = glm::length(direction);
    if (length < 1e-6f) return kNoRotation;
    const Vector3 forward = direction / length;
    Vector3 right = glm::cross(up, forward);
    if (glm::length(right) < 1e-6f) right = glm::cross(kForward, forward);  // looking along `up`
    if (glm::length(right) < 1e-6f) right = kRight;
    right = glm::normalize(right);
    return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

}  // namespace zarn
