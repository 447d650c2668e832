/*
 * Keeps a particle system at an offset from its target and scales how much it emits. A second
 * component wraps single particles into a box around the emitter, and both do their work in the
 * late update.
 */
#include "client/battle/weather/WeatherParticle.h"

#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<WeatherParticle> kWeatherParticle;
const TemplateClass<BattleWeatherParticleBoundaryHandler> kBoundaryHandler;

}  // namespace

void WeatherParticle::OnCreated() {
    m_particleSystem = Object().GetComponent<ParticleSystem>();
    // Kept before SetProgress overwrites it. Scaling this value and not the current rate makes
    // half of 100 stay 50, however often it is set.
    m_emission = m_particleSystem->Emission.Rate;
}

void WeatherParticle::OnLateUpdate() {
    if (m_target) GetTransform().SetPosition(m_target->GetTransform().TransformPoint(m_offset));
}

void WeatherParticle::SetProgress(float progress) const {
    m_particleSystem->Emission.Rate = std::clamp(progress, 0.0f, 1.0f) * m_emission;
}

void WeatherParticle::StopEmitter() const { m_particleSystem->Stop(); }

bool WeatherParticle::IsAlive() const { return m_particleSystem->IsAlive(); }

void BattleWeatherParticleBoundaryHandler::DataParts(DataFields& data) {
    data("LeftDownBackward", m_leftDownBackward);
    data("RightUpForward", m_rightUpForward);
}

void BattleWeatherParticleBoundaryHandler::OnLateUpdate() {
    ParticleSystem* const system = Object().GetComponent<ParticleSystem>();
    if (!system) return;
    const Vector3 low = GetTransform().Position() - m_leftDownBackward,
                  high = GetTransform().Position() + m_rightUpForward;
    for (Particle& particle : system->Particles) {
        for (int axis = 0; axis < 3; ++axis) {
            float& place = particle.Position[axis];
            const float length = high[axis] - low[axis];
            // Moves by one box length per axis and frame: with x from -3 to 3, a particle at 3.5
            // goes to -2.5.
            place += place > high[axis] ? -length : place < low[axis] ? length : 0;
        }
    }
}

}  // namespace zarn::view
