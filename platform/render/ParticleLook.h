/*
 * Computes how large and in what colour a particle is drawn, from its start values and its age.
 */
#pragma once
#include "platform/render/ParticleSystem.h"

namespace zarn {

/// What a particle has come to at its age.
struct ParticleLook {
    ParticleLook(const ParticleSystem& system, const Particle& particle)
        : Size(particle.Size), Color(particle.Color) {
        // With 1 of 4 seconds remaining this is 0.75; without a lifetime it stays 0.
        const float age = particle.Lifetime > 0 ? 1 - particle.RemainingLifetime / particle.Lifetime : 0;
        if (system.SizeOverLifetime) Size *= system.SizeOverLifetime->Evaluate(age);
        if (system.ColorOverLifetime) Color = Color * system.ColorOverLifetime->Evaluate(age);
    }

    Vector3 Size;
    zarn::Color Color;
};

}  // namespace zarn
