/*
 * Turns two weather profiles and a share into fog, sunlight, the motion of trees and water, and
 * falling particles, with one module for each. MakeWeatherModules chooses by what the map has, and
 * the modules keep references to the camera, the light and the node, which must outlive them. A
 * steady weather takes the same path as a change, since Tick calls Transition with one profile on
 * both sides; this keeps the materials moving and the fog in step with the camera.
 */
#include "client/battle/weather/WeatherModules.h"

#include "client/battle/camera/AbstractBattlefieldCamera.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/battle/weather/WeatherParticle.h"
#include "client/battle/weather/WeatherProfile.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/ShaderValues.h"

namespace zarn::view {

namespace {

using Profile = const WeatherProfile&;

float FrameTime() { return FrameLoop::Current().Delta().count(); }

class LightingWeatherModule final : public BaseWeatherModule {
 public:
    explicit LightingWeatherModule(const AbstractBattlefieldCamera& camera) : m_battlefieldCamera(camera) {}
    // The atmosphere does not belong to the module, so the last fog would stay behind if it were
    // not reset here.
    ~LightingWeatherModule() override { Atmosphere::Current() = {}; }

    void Transition(Profile from, Profile to, float progress) override {
        const auto mixed = [&](auto value) {
            return Mix(from.LightingSettings.*value, to.LightingSettings.*value, progress);
        };
        using Is = LightingSettings;
        // The fog range is blended twice, first between the weathers and then by this distance: a
        // mixed NearStart of 10 and FarStart of 30 at a distance of 0.5 begin the fog at 20.
        const float distance = m_battlefieldCamera.Distance01();
        Atmosphere::Current() = {.HasFog = true,
                                 .FogColor = mixed(&Is::FogColor),
                                 .FogStart = Mix(mixed(&Is::NearStart), mixed(&Is::FarStart), distance),
                                 .FogEnd = Mix(mixed(&Is::NearEnd), mixed(&Is::FarEnd), distance),
                                 .SkyColor = mixed(&Is::SkyColor),
                                 .EquatorColor = mixed(&Is::EquatorColor),
                                 .GroundColor = mixed(&Is::GroundColor)};
    }

 private:
    const AbstractBattlefieldCamera& m_battlefieldCamera;
};

class SunWeatherModule final : public BaseWeatherModule {
 public:
    explicit SunWeatherModule(Light& light) : m_light(light) {}

    void Transition(Profile from, Profile to, float progress) override {
        m_light.Color = Mix(from.SunSettings.Color, to.SunSettings.Color, progress);
        m_light.Intensity = Mix(from.SunSettings.Intensity, to.SunSettings.Intensity, progress);
        // Both strengths are clamped before the blend, so a synced intensity of 3 counts as 1 and
        // meets a 0.4 halfway at 0.7.
        m_light.ShadowStrength =
            Mix(from.SunSettings.ShadowStrength(), to.SunSettings.ShadowStrength(), progress);
    }

 private:
    Light& m_light;
};

/// The time adds up, so that the trees do not jerk when the wind changes.
class TreeWeatherModule final : public BaseWeatherModule {
 public:
    explicit TreeWeatherModule(std::vector<std::shared_ptr<Material>> materials)
        : m_materials(std::move(materials)) {}

    void Transition(Profile from, Profile to, float progress) override {
        // At speed 2 a frame of 0.5 seconds adds 0.05. Were the speed multiplied by the whole time
        // instead, a change from 2 to 3 after 100 seconds would move the trees on by 5 at once.
        m_accumulatedTime +=
            Mix(from.FloraSettings.Speed, to.FloraSettings.Speed, progress) * FrameTime() * 0.05f;
        for (const std::shared_ptr<Material>& material : m_materials) {
            material->SetFloat("_Scale", Mix(from.FloraSettings.Scale, to.FloraSettings.Scale, progress));
            material->SetFloat("_Power", Mix(from.FloraSettings.Power, to.FloraSettings.Power, progress));
            material->SetFloat("_AccumulatedTime", m_accumulatedTime);
        }
    }

 private:
    const std::vector<std::shared_ptr<Material>> m_materials;
    float m_accumulatedTime = 0;
};

class WaterWeatherModule final : public BaseWeatherModule {
 public:
    explicit WaterWeatherModule(std::shared_ptr<Material> material) : m_material(std::move(material)) {}

    void Transition(Profile from, Profile to, float progress) override {
        // The four components add up separately, so each runs on without a jump when its speed
        // changes.
        m_accumulatedTime += Mix(from.WaterSettings.Speed, to.WaterSettings.Speed, progress) * FrameTime();
        m_material->SetFloat("_DistortionPower",
                             Mix(from.WaterSettings.Distortion, to.WaterSettings.Distortion, progress));
        m_material->SetVector("_AccumulatedTime", m_accumulatedTime);
    }

 private:
    const std::shared_ptr<Material> m_material;
    Vector4 m_accumulatedTime{0};
};

// Holds up to two particle objects, the one that comes and the one that goes. m_previous is filled
// by TransitionBegin and emptied by TransitionEnd; if a change is broken off, it waits for the
// next TransitionBegin.
class ParticlesWeatherModule final : public BaseWeatherModule {
 public:
    ParticlesWeatherModule(const Transform& camera, Transform& node) : m_camera(camera), m_node(node) {}

    void TransitionBegin(Profile to) override {
        TransitionEnd();  // of one that was broken off
        // The particles of the last weather move over to fade out even if the new weather has
        // none; m_current then stays null and Transition skips it.
        m_previous = std::exchange(m_current, nullptr);
        if (!to.ParticlesSettings.ParticleTemplate) return;
        m_current = SceneObject::Copy(to.ParticlesSettings.ParticleTemplate->Object(), {&m_node})
                        .GetComponent<WeatherParticle>();
        m_current->SetTarget(m_camera);
    }
    void Transition(Profile, Profile, float progress) override {
        if (m_previous) m_previous->SetProgress(1 - progress);
        if (m_current) m_current->SetProgress(progress);
    }
    void TransitionEnd() override {
        // Emptied in the same step, so a second call does not start RunOut twice on the same
        // particles.
        if (const Live<WeatherParticle> previous = std::exchange(m_previous, nullptr))
            previous->StartRoutine(RunOut(*previous));
    }

 private:
    // Lets the particles already in the air finish; destroying the object at once would make them
    // vanish.
    static Routine RunOut(WeatherParticle& particle) {
        particle.StopEmitter();
        co_yield RoutineWait::Until([&] { return !particle.IsAlive(); });
        particle.Object().Destroy();
    }

    const Transform& m_camera;
    Transform& m_node;
    Live<WeatherParticle> m_current, m_previous;
};

}  // namespace

std::vector<std::unique_ptr<BaseWeatherModule>> MakeWeatherModules(const ClientMapInstance& map,
                                                                   const AbstractBattlefieldCamera& camera,
                                                                   Transform& node) {
    std::vector<std::unique_ptr<BaseWeatherModule>> modules;
    modules.push_back(std::make_unique<LightingWeatherModule>(camera));
    if (map.Light) modules.push_back(std::make_unique<SunWeatherModule>(*map.Light));
    if (!map.TreeMaterials.empty()) modules.push_back(std::make_unique<TreeWeatherModule>(map.TreeMaterials));
    if (map.WaterMaterial) modules.push_back(std::make_unique<WaterWeatherModule>(map.WaterMaterial));
    modules.push_back(std::make_unique<ParticlesWeatherModule>(camera.GetTransform(), node));
    return modules;
}

}  // namespace zarn::view
