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

    Color SkyColor{0.54f, 0.58f, 0.68f, 1}, EquatorColor{0.48f, 0.49f, 0.55f, 1},
        GroundColor{0.36f, 0.33f, 0.31f, 1};
};

enum class LightKind { Directional, Point, Spot };

/// Shines from its object, or along the object's forward direction.
class Light final : public Component {
 public:
    LightKind Kind = LightKind::Directional;
    zarn::Color Color;
    float Intensity = 1, Range = 10;
    bool CastsShadows = false;
    float ShadowStrength = 1;

 protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// The one light that surfaces take: the directional light that was enabled last, or a mild sun without
/// shadows where there is none.
struct Sunlight {
    static Sunlight Current();

    Vector3 Direction;  // in which it shines
    Vector3 Color;
    float ShadowStrength;
};

}  // namespace zarn
