/*
 * Draws particle systems through the painter of the user interface instead of through the cameras.
 * Playing, asking for life and drawing each collect the systems on and below the object anew.
 * Drawing takes every particle from its system's space through the world into that of the element.
 */
#include "platform/ui/graphics/UiParticles.h"

#include <algorithm>

#include "platform/render/ParticleLook.h"

namespace zarn {
namespace {

Texture TextureOf(const ParticleSystem& system) {
    static const ShaderProperty kImage("_MainTex");
    // The soft dot serves systems that have no renderer or no material; otherwise the first
    // material is asked for its image.
    Texture texture = SoftDot();
    const auto* const renderer = system.Object().GetComponent<ParticleSystemRenderer>();
    if (renderer && !renderer->SharedMaterials.empty())
        renderer->SharedMaterials.front()->Read(kImage, texture);
    return texture;
}

}  // namespace

void UiParticles::OnFirstFrame() {
    // Else the cameras would show the particles as well.
    for (auto* renderer : Object().GetComponentsInChildren<ParticleSystemRenderer>(Inactive::Include)) {
        renderer->SetEnabled(false);
    }
}

void UiParticles::Play() {
    for (ParticleSystem* system : Systems()) system->Play(false);
}

bool UiParticles::IsAlive() const {
    return std::ranges::any_of(Systems(),
                               [](const ParticleSystem* system) { return system->IsAlive(false); });
}

void UiParticles::Draw(Painter& painter) {
    const zarn::Color tint = ShownColor();
    for (const ParticleSystem* system : Systems()) {
        const auto place = [&](Vector3 position) {
            return Vector2(GetTransform().InverseTransformPoint(system->ToWorld(position)));
        };
        const Texture texture = TextureOf(*system);
        for (const Particle& particle : system->Particles) {
            const Vector2 center = place(particle.Position);
            const ParticleLook look(*system, particle);
            // Half the size goes through the same conversion as the centre, so scaling counts: a
            // size of 20 gives a square 20 wide, or 40 if the system is scaled by two within the
            // element.
            const float reach = glm::distance(center, place(particle.Position + kRight * (look.Size.x / 2)));
            painter.DrawPicture(*texture, {center.x - reach, center.y - reach, 2 * reach, 2 * reach},
                                look.Color * tint);
        }
    }
}

}  // namespace zarn
