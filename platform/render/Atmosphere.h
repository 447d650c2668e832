#pragma once
#include "platform/math/Math.h"
#include "platform/scene/Component.h"

namespace zarn {

/// Fog and the light that comes from everywhere.
struct Atmosphere {
    static Atmosphere& Current();

    bool HasFog = false;
    Color FogColor{0.5f, 0.5f, 0.5f, 1};
    float FogStart = 0, FogEnd = 300;  // distances from the camera

    Color SkyColor{0.21f, 0.23f, 0.26f, 1}, EquatorColor{0.11f, 0.13f, 0.13f, 1},
        GroundColor{0.05f, 0.04f, 0.04f, 1};
};

enum class LightKind { Directional, Point, Spot };

/// Shines from its object, or along the object's forward direction.
class Light final : public Component {
 public:
    TYPE_NAME("Light")
    LightKind Kind = LightKind::Directional;
    zarn::Color Color;
    float Intensity = 1, Range = 10;
    bool CastsShadows = false;
    float ShadowStrength = 1;
};

}  // namespace zarn
