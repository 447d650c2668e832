#pragma once

#include "client/battle/weather/WeatherModules.h"
#include "client/battle/weather/WeatherProfile.h"
#include "platform/scene/NotCopied.h"
#include "platform/tasks/Task.h"

namespace zarn::view {

/// Leads the modules through a change of the weather and through its stay, frame by frame.
class BattleWeatherEngine {
 public:
    std::vector<std::unique_ptr<BaseWeatherModule>> Modules;

    Task<> TransitionWeatherAsync(const WeatherProfile& from, const WeatherProfile& to, Seconds duration,
                                  CancellationToken token);
    Task<> PlayWeatherAsync(const WeatherProfile& profile, Seconds duration, CancellationToken token);
};

/// The weather of a battle: one profile after the other, by chance, for as long as it lasts. Its object
/// stands where the camera looks.
class BattleWeatherManager final : public Component {
 public:
    TYPE_NAME("BattleWeatherManager")
    static constexpr const char* kTemplate = "Battle/Weather/Manager";

    /// A player who has switched the weather off gets the plain one of the map's biome.
    void Initiate(const ClientMapInstance& map, const AbstractBattlefieldCamera& camera, bool isWeatherOn);

    const WeatherProfile* CurrentProfile() const { return m_currentProfile.Get(); }
    /// Not the current one, where there is a choice.
    WeatherProfile& CreateWeatherProfile();
    /// Takes the profile over. Nothing happens while the weather is off, unless it is asked strictly.
    void SwitchWeather(WeatherProfile& profile, std::optional<Seconds> transition = {});
    void SwitchWeatherStrictly(WeatherProfile& profile, Seconds transition);

    void DataParts(DataFields& data) { data("BiomeWeatherSettingsFallback", m_biomeWeatherSettingsFallback); }

 private:
    void OnLateUpdate() override;
    void OnDestroyed() override;
    Task<> Cycle(Seconds firstTransition, CancellationToken token);
    void Replace(Live<WeatherProfile>& kept, WeatherProfile& profile);

    std::vector<BiomeWeatherSettings> m_biomeWeatherSettingsFallback;
    std::shared_ptr<BattleWeatherSettings> m_currentWeatherSettings;
    NotCopied<BattleWeatherEngine> m_battleWeatherEngine;
    Live<WeatherProfile> m_currentProfile, m_comingProfile;
    const AbstractBattlefieldCamera* m_camera = nullptr;
    bool m_isWeatherOn = false;
    NotCopied<CancellationTokenSource> m_cycle;
};

}  // namespace zarn::view
