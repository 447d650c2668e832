/*
 * Runs the weather of a battle as one coroutine that blends from the current profile into the
 * coming one, lets it stay for its duration and then draws the next. Initiate picks the settings
 * and makes the modules; Begin has to follow, because Cycle needs a current profile to start from.
 * The profiles in play are copies below this object, so Begin can shorten a Duration without
 * touching the template. The choices come from one generator, which is why the same seed and
 * settings give the same order.
 */
#include "client/battle/weather/BattleWeatherManager.h"

#include "client/battle/camera/AbstractBattlefieldCamera.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/map/ClientMapInstance.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<BattleWeatherManager> kBattleWeatherManager;

/// What this frame adds to a progress. Without a duration one frame does it all.
float StepOf(Seconds duration) { return duration > Seconds(0) ? FrameLoop::Current().Delta() / duration : 1; }

}  // namespace

Task<> BattleWeatherEngine::TransitionWeatherAsync(const WeatherProfile& from, const WeatherProfile& to,
                                                   Seconds duration, CancellationToken token) {
    for (const auto& module : Modules) module->TransitionBegin(to);
    for (float progress = 0; progress < 1;) {
        for (const auto& module : Modules) module->Transition(from, to, progress);
        progress += StepOf(duration);
        co_await NextFrame(token, FramePoint::LateUpdate);
    }
    // The loop ends without showing the full share: with steps of 0.4 it shows 0, 0.4 and 0.8 and
    // leaves at 1.2. This call puts the scene exactly on the new profile.
    for (const auto& module : Modules) module->Transition(from, to, 1);
    for (const auto& module : Modules) module->TransitionEnd();
}

Task<> BattleWeatherEngine::PlayWeatherAsync(const WeatherProfile& profile, Seconds duration,
                                             CancellationToken token) {
    for (float progress = 0; progress < 1;) {
        for (const auto& module : Modules) module->Tick(profile);
        progress += StepOf(duration);
        co_await NextFrame(token, FramePoint::LateUpdate);
    }
}

void BattleWeatherManager::Initiate(const ClientMapInstance& map, const AbstractBattlefieldCamera& camera,
                                    bool isWeatherOn) {
    m_camera = &camera;
    m_isWeatherOn = isWeatherOn;
    if (isWeatherOn) m_currentWeatherSettings = map.WeatherSettings;
    // Needed when the weather is off or the map brings none of its own. If this finds nothing
    // either, the object goes inactive and Begin returns at once.
    const auto fallback =
        std::ranges::find(m_biomeWeatherSettingsFallback, map.Biome, &BiomeWeatherSettings::Biome);
    if (!m_currentWeatherSettings && fallback != m_biomeWeatherSettingsFallback.end())
        m_currentWeatherSettings = fallback->WeatherSettings;
    if (!m_currentWeatherSettings) {
        Object().SetActive(false);
        return HVLogger::Error(
            "BattleWeatherManager.BattleEventsOnBattleInitialized::WeatherSettings not found for current "
            "Biome",
            {{CEParamNameI::BiomeType, static_cast<int>(map.Biome)}});
    }
    m_battleWeatherEngine.Modules = MakeWeatherModules(map, camera, GetTransform());
}

void BattleWeatherManager::Begin(int seedOfBattle, Seconds ageOfBattle) {
    if (!m_currentWeatherSettings) return;
    m_chance.seed(seedOfBattle);
    const WeatherProfile* now = &ChooseAfter("");
    Seconds left = now->Duration - ageOfBattle;
    // Runs through the missed weather without showing it. With stays of 60, transitions of 10 and
    // an age of 100 seconds, left goes from -40 to 30, so the second profile has 30 seconds to go.
    // BattleWeatherSettings refuses stays of zero or less, so each round gains time.
    while (left <= Seconds(0)) {
        now = &ChooseAfter(now->Name);
        left += now->Transition + now->Duration;
    }
    WeatherProfile& profile = Create(*now);
    profile.Duration = left;
    if (!m_currentProfile) m_currentProfile = &profile;
    SwitchWeatherStrictly(profile, Seconds(0));
}

const WeatherProfile& BattleWeatherManager::ChooseAfter(std::string_view name) {
    return m_currentWeatherSettings->RoleNextProfileTemplate(name, m_chance());
}

WeatherProfile& BattleWeatherManager::Create(const WeatherProfile& original) {
    return *SceneObject::Copy(original.Object(), {&GetTransform()}).GetComponent<WeatherProfile>();
}

void BattleWeatherManager::SwitchWeather(WeatherProfile& profile, std::optional<Seconds> transition) {
    if (m_isWeatherOn) SwitchWeatherStrictly(profile, transition.value_or(profile.Transition));
}

void BattleWeatherManager::SwitchWeatherStrictly(WeatherProfile& profile, Seconds transition) {
    // The running Cycle uses both profiles by reference, so it is ended before Replace can destroy
    // one of them.
    m_cycle.End();
    Replace(m_comingProfile, profile);
    TaskUtils::HVForgetWithCancelling(Cycle(transition, m_cycle.BeginAnew()));
}

Task<> BattleWeatherManager::Cycle(Seconds firstTransition, CancellationToken token) {
    for (Seconds transition = firstTransition;; transition = m_comingProfile->Transition) {
        co_await m_battleWeatherEngine.TransitionWeatherAsync(*m_currentProfile, *m_comingProfile, transition,
                                                              token);
        // The old profile goes here. During the stay both fields name the same one, so the plain
        // assignment below loses nothing.
        Replace(m_currentProfile, *m_comingProfile);
        co_await m_battleWeatherEngine.PlayWeatherAsync(*m_currentProfile, m_currentProfile->Duration, token);
        m_comingProfile = &Create(ChooseAfter(m_currentProfile->Name));
    }
}

/// A profile goes once it is neither the current nor the coming one.
void BattleWeatherManager::Replace(Live<WeatherProfile>& kept, WeatherProfile& profile) {
    // Swapped first, so that the checks see the new state. A switch during a stay spares the
    // former profile, which is still the current one and needed to blend from.
    const WeatherProfile* const former = std::exchange(kept, &profile).Get();
    if (former && former != m_currentProfile.Get() && former != m_comingProfile.Get())
        former->Object().Destroy();
}

void BattleWeatherManager::OnLateUpdate() {
    if (m_camera) GetTransform().SetPosition(m_camera->Position());
}

void BattleWeatherManager::OnDestroyed() {
    // Ended first, since the cycle goes through the modules that the next line destroys.
    m_cycle.End();
    m_battleWeatherEngine.Modules.clear();
}

}  // namespace zarn::view
