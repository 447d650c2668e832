#pragma once
#include "platform/math/Math.h"

namespace zarn {
class Camera;
}

namespace zarn::gl {

/// How the sun looks at the ground that a camera sees, for the map of shadows.
struct SunView {
    static SunView Over(const Camera& camera, Vector3 sunDirection, int shadowMapSize);

    Matrix ToClip;
    float TexelInWorld;
};

}  // namespace zarn::gl
