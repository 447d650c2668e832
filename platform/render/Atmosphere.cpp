/*
 * Lists the enabled lights in the order in which they were enabled and derives from them the
 * sunlight that surfaces take.
 */
#include "platform/render/Atmosphere.h"

#include "platform/scene/Transform.h"

namespace zarn {
namespace {

std::vector<const Light*> g_lights;

}  // namespace

Atmosphere& Atmosphere::Current() {
    static Atmosphere atmosphere;
    return atmosphere;
}

void Light::OnEnabled() { g_lights.push_back(this); }
void Light::OnDisabled() { std::erase(g_lights, this); }

Sunlight Sunlight::Current() {
    // Searching from the back finds the newest one; when that is disabled, the directional light
    // enabled before it takes over.
    const auto found = std::find_if(g_lights.rbegin(), g_lights.rend(),
                                    [](const Light* light) { return light->Kind == LightKind::Directional; });
    if (found == g_lights.rend())
        return {glm::normalize(Vector3(0.45f, -0.8f, 0.4f)), {0.6f, 0.56f, 0.46f}, 0};
    const Light& sun = **found;
    return {sun.GetTransform().Forward(), Vector3(sun.Color.R, sun.Color.G, sun.Color.B) * sun.Intensity,
            sun.CastsShadows ? sun.ShadowStrength : 0};
}

}  // namespace zarn
