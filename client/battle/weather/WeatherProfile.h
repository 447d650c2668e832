#pragma once

#include "client/battle/weather/WeatherParticle.h"
#include "client/gui/sides/BattleSideColor.h"
#include "platform/animation/AnimationClip.h"
#include "platform/scene/DataFields.h"

namespace zarn::view {

struct SunSettings {
    zarn::Color Color;
    float Intensity = 1, ShadowIntensity = 1;
    bool SyncShadowIntensity = false;  // the brighter the sun, the darker the shadows

    float ShadowStrength() const {
        return std::clamp(SyncShadowIntensity ? Intensity : ShadowIntensity, 0.0f, 1.0f);
    }
    void DataParts(DataFields& data);
};

struct LightingSettings {
    Color FogColor, SkyColor, EquatorColor, GroundColor;
    // Where the haze begins and ends, with the camera at its nearest and at its farthest.
    float NearStart = 0, NearEnd = 0, FarStart = 0, FarEnd = 0;

    void DataParts(DataFields& data);
};

/// How the wind moves the trees.
struct FloraSettings {
    float Scale = 0, Speed = 0, Power = 0;

    void DataParts(DataFields& data);
};

struct WaterSettings {
    float Distortion = 0;
    Vector4 Speed{0};

    void DataParts(DataFields& data);
};

struct ParticlesSettings {
    Live<WeatherParticle> ParticleTemplate;

    void DataParts(DataFields& data) { data("ParticleTemplate", ParticleTemplate); }
};

/// One kind of weather. It stands in the scene from when it is chosen until the next has taken over.
class WeatherProfile final : public Component {
 public:
    std::string Name;
    Seconds Duration{0};
    Seconds Transition{0};  // into it
    view::SunSettings SunSettings;
    view::LightingSettings LightingSettings;
    view::FloraSettings FloraSettings;
    view::WaterSettings WaterSettings;
    view::ParticlesSettings ParticlesSettings;

    void DataParts(DataFields& data);
};

/// The kinds of weather that a map has.
struct BattleWeatherSettings {
    std::vector<Live<WeatherProfile>> Profiles;

    /// Any of another name, by the random number; where there is none, any at all.
    const WeatherProfile& RoleNextProfileTemplate(std::string_view excludedName, unsigned chance) const;
    void DataParts(DataFields& data);
};

struct BiomeWeatherSettings {
    MapBiomeEnum Biome{};
    std::shared_ptr<BattleWeatherSettings> WeatherSettings;

    void DataParts(DataFields& data);
};

/// Something that happens now and then in a weather, such as a gust of leaves.
struct WeatherEvent {
    std::string Name;
    int Layer = 0;
    float Weight = 1, ProbabilityInSecond = 0;
    Seconds Delay{0}, Cooldown{0};
    ClipRef Animation;

    void DataParts(DataFields& data);
};

class WeatherProfileEvents final : public Component {
 public:
    void TriggerWeatherEventImmediately(std::string_view eventName);
    void DataParts(DataFields& data) { data("WeatherEvents", m_weatherEvents); }

 private:
    void OnCreated() override;
    void OnUpdate() override;
    void Trigger(const WeatherEvent& event);
    void CheckAgain(const WeatherEvent& event, Seconds notBefore);

    std::vector<WeatherEvent> m_weatherEvents;
    std::map<const WeatherEvent*, Seconds> m_nextCheckTimes;
};

}  // namespace zarn::view
