#pragma once

#include "platform/scene/DataFields.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class ParticleSystem;
}

namespace zarn::view {

/// Rain or the like. It falls only where the camera looks.
class WeatherParticle final : public Component {
 public:
    void SetTarget(const Transform& target) { m_target = &target.Object(); }
    /// From nothing to as much as its template says.
    void SetProgress(float progress) const;
    void StopEmitter() const;
    bool IsAlive() const;

    void DataParts(DataFields& data) { data("Offset", m_offset); }

 private:
    void OnCreated() override;
    void OnLateUpdate() override;

    ParticleSystem* m_particleSystem = nullptr;
    Vector3 m_offset{0};  // from the target, as it sees it
    Live<SceneObject> m_target;
    float m_emission = 0;
};

/// A particle that leaves the box around its emitter comes in again on the other side, so that the camera
/// cannot outrun the rain.
class BattleWeatherParticleBoundaryHandler final : public Component {
 public:
    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;

    Vector3 m_leftDownBackward{3, 10, 1}, m_rightUpForward{3, 1, 5};
};

}  // namespace zarn::view
