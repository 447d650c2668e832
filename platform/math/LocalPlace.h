#pragma once
#include "platform/math/Math.h"

namespace zarn {

/// How something stands to what it belongs to: it is scaled first, then turned, then moved.
struct LocalPlace {
    Vector3 Position{0};
    Quaternion Rotation = kNoRotation;
    Vector3 Scale{1};

    Matrix ToMatrix() const {
        Matrix matrix = glm::mat4_cast(Rotation);
        for (int axis = 0; axis < 3; ++axis) matrix[axis] *= Scale[axis];
        matrix[3] = Vector4(Position, 1);
        return matrix;
    }
};

}  // namespace zarn
