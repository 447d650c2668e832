/*
 * Reads and checks the weather data, picks the next profile and runs the events that happen by
 * chance within a weather. A WeatherEvent turns its sweep into a clip while it is read;
 * WeatherProfileEvents adds these clips to an Animation on its object and blends one in after a
 * lucky roll or on request. Both ways go through Trigger, which also puts off the next roll.
 */
#include "client/battle/weather/WeatherProfile.h"

#include "platform/animation/Animation.h"
#include "platform/math/Random.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {

namespace {

const TemplateClass<WeatherProfile> kWeatherProfile;
const TemplateClass<WeatherProfileEvents> kWeatherProfileEvents;

/// A clip in which a part of the profile travels along a line.
struct Sweep {
    std::string Part;
    Vector3 From{0}, To{0};
    float Length = 1;

    void DataParts(DataFields& data) {
        data("Part", Part);
        data("From", From);
        data("To", To);
        data("Length", Length);
    }
    ClipRef ToClip(std::string name) const {
        const auto along = [this](int axis) {
            return AnimationCurve::Linear(0, From[axis], Length, To[axis]);
        };
        const AnimationTrack track{Part, AnimationTrack::Property::Position, along(0), along(1), along(2)};
        return std::make_shared<AnimationClip>(
            AnimationClip{std::move(name), Length, WrapMode::Once, {track}});
    }
};

}  // namespace

void SunSettings::DataParts(DataFields& data) {
    data("Color", Color);
    data("Intensity", Intensity);
    data("ShadowIntensity", ShadowIntensity);
    data("SyncShadowIntensity", SyncShadowIntensity);
}

void LightingSettings::DataParts(DataFields& data) {
    data("FogColor", FogColor);
    data("SkyColor", SkyColor);
    data("EquatorColor", EquatorColor);
    data("GroundColor", GroundColor);
    data("NearStart", NearStart);
    data("NearEnd", NearEnd);
    data("FarStart", FarStart);
    data("FarEnd", FarEnd);
}

void FloraSettings::DataParts(DataFields& data) {
    data("Scale", Scale);
    data("Speed", Speed);
    data("Power", Power);
}

void WaterSettings::DataParts(DataFields& data) {
    data("Distortion", Distortion);
    data("Speed", Speed);
}

void WeatherProfile::DataParts(DataFields& data) {
    data("Name", Name);
    data("Duration", Duration);
    data("Transition", Transition);
    data("Sun", SunSettings);
    data("Lighting", LightingSettings);
    data("Flora", FloraSettings);
    data("Water", WaterSettings);
    data("Particles", ParticlesSettings);
}

const WeatherProfile& BattleWeatherSettings::RoleNextProfileTemplate(std::string_view excludedName,
                                                                     unsigned chance) const {
    // Works on a copy, so Profiles keeps its order, on which the result depends. With A, B and C,
    // B excluded and a chance of 7, two are left and 7 % 2 picks C. A single profile follows
    // itself.
    std::vector<Live<WeatherProfile>> others = Profiles;
    std::erase_if(others, [&](const Live<WeatherProfile>& profile) { return profile->Name == excludedName; });
    const std::vector<Live<WeatherProfile>>& choice = others.empty() ? Profiles : others;
    return *choice[chance % choice.size()];
}

void BattleWeatherSettings::DataParts(DataFields& data) {
    data("Profiles", Profiles);
    // An empty list would make RoleNextProfileTemplate divide by zero, and stays of zero could
    // keep Begin in its loop for ever.
    if (Profiles.empty()) throw FormatException("A weather needs a profile");
    if (std::ranges::any_of(Profiles, [](const auto& profile) { return profile->Duration <= Seconds(0); }))
        throw FormatException("A weather needs a duration");
}

void BiomeWeatherSettings::DataParts(DataFields& data) {
    data("Biome", Biome);
    data("WeatherSettings", WeatherSettings);
}

void WeatherEvent::DataParts(DataFields& data) {
    data("Name", Name);
    data("Layer", Layer);
    data("Weight", Weight);
    data("ProbabilityInSecond", ProbabilityInSecond);
    data("Delay", Delay);
    data("Cooldown", Cooldown);
    // Comes after Name, which the clip takes over and Trigger blends by. Without an animation in
    // the data a default Sweep still yields a clip, so Trigger needs no check for null.
    Animation = data.Get<Sweep>("Animation").value_or(Sweep()).ToClip(Name);
}

void WeatherProfileEvents::OnCreated() {
    Animation& animation = Object().AddComponent<Animation>();
    for (const WeatherEvent& event : m_weatherEvents) {
        animation.AddClip(event.Animation).Layer = event.Layer;
        // Gives the event its time before the first update. The keys are addresses within
        // m_weatherEvents, so the vector must not change from here on.
        CheckAgain(event, event.Delay);
    }
}

void WeatherProfileEvents::OnUpdate() {
    for (const WeatherEvent& event : m_weatherEvents) {
        if (m_nextCheckTimes[&event] > GameTime()) continue;
        // The draw is not below 0, so an event with a ProbabilityInSecond of 0 happens only on
        // request.
        Random::Range(0.0f, 1.0f) < event.ProbabilityInSecond ? Trigger(event)
                                                              : CheckAgain(event, Seconds(0));
    }
}

// Does not wait for a cooldown, but starts a new one. An unknown name is ignored, and of equal
// names the first counts.
void WeatherProfileEvents::TriggerWeatherEventImmediately(std::string_view eventName) {
    const auto event = std::ranges::find(m_weatherEvents, eventName, &WeatherEvent::Name);
    if (event != m_weatherEvents.end()) Trigger(*event);
}

void WeatherProfileEvents::Trigger(const WeatherEvent& event) {
    CheckAgain(event, event.Cooldown);
    Object().GetComponent<Animation>()->Blend(event.Animation->Name, event.Weight);
}

void WeatherProfileEvents::CheckAgain(const WeatherEvent& event, Seconds notBefore) {
    // The random part keeps events with equal delays from rolling in step: a cooldown of 5 at time
    // 100 puts the next roll between 105 and 106.
    m_nextCheckTimes[&event] = GameTime() + notBefore + Seconds(Random::Range(0.0f, 1.0f));
}

}  // namespace zarn::view
