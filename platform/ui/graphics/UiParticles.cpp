#include "platform/ui/graphics/UiParticles.h"

#include <algorithm>

namespace zarn {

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
        for (const Particle& particle : system->Particles) {
            const Vector2 center = place(particle.Position);
            const Vector2 rim = place(particle.Position + kRight * (particle.Size.x / 2));
            painter.FillCircle(center, glm::distance(center, rim), particle.Color * tint);
        }
    }
}

}  // namespace zarn
