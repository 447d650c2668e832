#pragma once
#include <random>

#include "client/battle/weather/WeatherModules.h"
#include "client/battle/weather/WeatherProfile.h"
#include "core/tasks/Period.h"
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

/// The weather of a battle: one profile after the other, by chance, for as long as it lasts. All who see the
/// battle have the same. Its object stands where the camera looks.
class BattleWeatherManager final : public Component {
 public:
    static constexpr const char* kTemplate = "Battle/Weather/Manager";

    /// A player who has switched the weather off gets the plain one of the map's biome.
    void Initiate(const ClientMapInstance& map, const AbstractBattlefieldCamera& camera, bool isWeatherOn);
    /// As it is for everybody who has seen this battle from its start.
    void Begin(int seedOfBattle, Seconds ageOfBattle);

    const WeatherProfile* CurrentProfile() const { return m_currentProfile.Get(); }
    /// Takes the profile over. Nothing happens while the weather is off, unless it is asked strictly.
    void SwitchWeather(WeatherProfile& profile, std::optional<Seconds> transition = {});
    void SwitchWeatherStrictly(WeatherProfile& profile, Seconds transition);

    void DataParts(DataFields& data) { data("BiomeWeatherSettingsFallback", m_biomeWeatherSettingsFallback); }

 private:
    void OnLateUpdate() override;
    void OnDestroyed() override;
    const WeatherProfile& ChooseAfter(std::string_view name);
    WeatherProfile& Create(const WeatherProfile& original);
    Task<> Cycle(Seconds firstTransition, CancellationToken token);
    void Replace(Live<WeatherProfile>& kept, WeatherProfile& profile);

    std::vector<BiomeWeatherSettings> m_biomeWeatherSettingsFallback;
    std::shared_ptr<BattleWeatherSettings> m_currentWeatherSettings;
    NotCopied<BattleWeatherEngine> m_battleWeatherEngine;
    Live<WeatherProfile> m_currentProfile, m_comingProfile;
    const AbstractBattlefieldCamera* m_camera = nullptr;
    bool m_isWeatherOn = false;
    std::minstd_rand m_chance;
    NotCopied<Period> m_cycle;
};

}  // namespace zarn::view
