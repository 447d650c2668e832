/*
 * Gives each configured scene its own sound system and passes requests on to that of the latest
 * one. Entering a scene makes a new system current at once, while its banks are still loading, and
 * sets the former one aside until a scene is unloaded, another is entered or this object is
 * disposed. Raising runs as a forgotten task whose failures end in the log; stopping, updating and
 * pausing act directly and do nothing without a current system. The functions at the end bind all
 * this into the container.
 */
#include "client/sound/PersistentSoundSystem.h"

#include "client/app/shell/SceneUtils.h"
#include "client/sound/AudioEngineSoundSystem.h"
#include "client/sound/ParamNames.h"
#include "client/sound/SoundEventType.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Files.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/Scenes.h"

namespace zarn {
namespace {

// Both registrations are made during static initialization, so that the names are known by the
// time the functions at the end load them.
const BuiltInResources::Registration kSceneConfig = BuiltInResources::Asset(
    SoundSceneInstallerConfig::NAME, [] { return std::make_shared<SoundSceneInstallerConfig>(); });
const BuiltInResources::Registration kEngineConfig = BuiltInResources::Asset(
    AudioEngineInstallerConfig::NAME, [] { return std::make_shared<AudioEngineInstallerConfig>(); });

}  // namespace

PersistentSoundSystem::PersistentSoundSystem(std::shared_ptr<AudioEngineAssetCatalogBankLoader> bankLoader,
                                             Optional<PersistentLocalizationRepository> localization,
                                             std::shared_ptr<SoundSceneInstallerConfig> config,
                                             std::shared_ptr<HVPackagesLoggerAdapter> logger)
    : m_bankLoader(std::move(bankLoader)),
      m_localizationRepository(std::move(localization)),
      m_config(std::move(config)),
      m_logger(std::move(logger)) {}

void PersistentSoundSystem::Initialize() {
    Scenes& scenes = Scenes::Current();
    // The handlers capture this object, so the subscriptions must not outlive it; disposal clears
    // them.
    m_sceneChanges += scenes.SceneLoaded.Subscribe([this](Scene& scene) { EnterScene(scene.Name); });
    m_sceneChanges += scenes.Unloaded.Subscribe([this](Scene&) { RemoveAdditiveAudioEngineSystem(); });
    // What is shown before the first scene sounds like the logon.
    const std::string& active = scenes.Active().Name;
    // The active scene was there before the subscription, so it has to be entered by hand. The
    // logon stands in only if the settings do not know that scene.
    EnterScene(m_config->GetSoundSceneData(active) ? active : SceneUtils::GetSceneName(ZarnScene::Logon));
}

void PersistentSoundSystem::DisposeInternal() {
    // Comes first, so that no change of scene can start a new system while the present ones are
    // being ended.
    m_sceneChanges.Clear();
    RemoveAdditiveAudioEngineSystem();
    if (const auto system = std::exchange(m_audioEngineSoundSystem, nullptr)) system->Dispose();
}

void PersistentSoundSystem::EnterScene(std::string_view name) {
    // A scene that is unknown or marked to be ignored leaves the current system playing.
    const SoundSceneData* data = m_config->GetSoundSceneData(name);
    if (data && !data->IgnoreSceneInitialization)
        TaskUtils::HVForgetWithCancelling(ReinitializeSoundSystemAsync(data->SoundsSceneSettings));
}

Task<> PersistentSoundSystem::ReinitializeSoundSystemAsync(
    std::shared_ptr<const SoundsSceneSettings> settings) {
    m_isSoundSystemReady = false;
    // Makes room for the one set aside below, so there are never more than two. If A, B and C are
    // entered without unloading, A is set aside for B and ended when C comes.
    RemoveAdditiveAudioEngineSystem();
    const auto system = std::make_shared<AudioEngineSoundSystem>(std::move(settings), m_bankLoader, m_logger);
    // Must happen before the wait: what is raised during loading then reaches the new system and
    // not the old one.
    m_additiveAudioEngineSystem = std::exchange(m_audioEngineSoundSystem, system);
    // The local pointer keeps the system alive during the wait, even if another scene replaces it
    // meanwhile.
    co_await system->InitializeAsync(SoundLanguage(), Cts.Token());
    // After the wait another scene may have taken over, or disposal may have emptied the field.
    // Then this late finish must not report readiness.
    if (system == m_audioEngineSoundSystem) m_isSoundSystemReady = true;
}

void PersistentSoundSystem::RemoveAdditiveAudioEngineSystem() {
    // The field is emptied before the system is disposed, so a repeated call finds nothing to do.
    if (const auto system = std::exchange(m_additiveAudioEngineSystem, nullptr)) system->Dispose();
}

// Without a repository, or before it is ready, the language cached last decides.
SystemLanguage PersistentSoundSystem::SoundLanguage() const {
    return m_localizationRepository && m_localizationRepository->IsReady()
               ? m_localizationRepository->CurrentSoundLanguage()
               : PersistentLocalizationRepository::GetLastCachedLanguage();
}

void PersistentSoundSystem::Raise(Request request) {
    // Has to come before the request is moved away below.
    LogEvent("SoundEvent", request);
    // Capturing by reference relies on the lambda running before this method returns. A wait put
    // ahead of its call would leave it with dangling references.
    Forget(RaiseAudioEngineEventSafeAsync([&](AudioEngineSoundSystem& system) {
        return system.RaiseEventAsync(std::move(request), Cts.Token());
    }));
}

void PersistentSoundSystem::RaiseAudioEngineEvent(std::string soundEventReference, int x, int y,
                                                  bool needCallback, int identifier,
                                                  SoundEventPlayType playType) {
    // The plane's y becomes the depth: (3, 7) is placed at (3, 0, 7). Type and group keep their
    // defaults, as the event is named directly.
    const Request request{
        .Identifier = identifier, .NeedCallback = needCallback, .Position = Vector3(x, 0, y)};
    Forget(RaiseAudioEngineEventSafeAsync([&](AudioEngineSoundSystem& system) {
        return system.PlayEventInternalAsync(std::move(soundEventReference), request, playType, Cts.Token());
    }));
}

/// `raise` is called before the first wait.
Task<> PersistentSoundSystem::RaiseAudioEngineEventSafeAsync(Raising raise) {
    // Holds the system until the task has ended, even if the scene changes during it.
    const auto system = m_audioEngineSoundSystem;
    try {
        // Thrown inside the try block, so a missing system is logged like any other failure and
        // does not reach the caller. Cancellation passes silently.
        if (!system) throw InvalidOperationException("No scene has sounds");
        co_await raise(*system);
    } catch (const OperationCanceledException&) {
    } catch (...) {
        m_logger->Exception("Exception while trying to raise AudioEngine Event", std::current_exception());
    }
}

void PersistentSoundSystem::RaiseLoopedEventForDuration(SoundEventType type, float durationSeconds,
                                                        CancellationToken token) {
    TaskUtils::HVForget(PlayFor(type, Seconds(durationSeconds), std::move(token)));
}

Task<> PersistentSoundSystem::PlayFor(SoundEventType type, Seconds duration, CancellationToken token) {
    RaiseEvent(type);
    if (IsDisposed()) co_return;
    // Numbers the calls of one type so that only the latest stops it. If a call for 10 seconds is
    // followed by an equal one after 4, the first finds number 2 at its end and leaves the sound
    // alone; the second stops it at 14.
    const int number = ++m_timedLoops[type];
    // The caller's token and disposal both cut the wait short. The cancellation is swallowed so
    // that the stop below still happens and the loop does not go on.
    const auto either = CancellationTokenSource::LinkedTo({token, Cts.Token()});
    try {
        co_await Delay(duration, either.Token());
    } catch (const OperationCanceledException&) {
    }
    if (number == m_timedLoops[type]) StopEvent(type);  // or the next one has taken its place
}

void PersistentSoundSystem::Stop(const Request& request) {
    LogEvent("SoundEvent Stopped", request);
    if (m_audioEngineSoundSystem) m_audioEngineSoundSystem->StopEvent(request);
}

void PersistentSoundSystem::Update(const Request& request) {
    // Logs without the identifier, unlike the other requests.
    if (m_config->LogSoundEvents) {
        m_logger->Info("SoundEvent Updated", {{CEParamNameS::SoundEventType, request.SoundEventType},
                                              {CEParamNameS::SoundGroupType, request.SoundGroupType}});
    }
    if (m_audioEngineSoundSystem) m_audioEngineSoundSystem->UpdateEvent(request);
}

bool PersistentSoundSystem::Lasts(const Request& request) const {
    return m_audioEngineSoundSystem && m_audioEngineSoundSystem->Lasts(request);
}

void PersistentSoundSystem::PauseEventsByGroup(const Groups& groups) {
    if (m_audioEngineSoundSystem) m_audioEngineSoundSystem->SetPaused(groups, true);
}

void PersistentSoundSystem::ResumeEventsByGroup(const Groups& groups) {
    if (m_audioEngineSoundSystem) m_audioEngineSoundSystem->SetPaused(groups, false);
}

// Reaches the current system only, as pausing does; one set aside ends when it is removed.
void PersistentSoundSystem::StopAllEvents() {
    if (m_audioEngineSoundSystem) m_audioEngineSoundSystem->StopAllEvents();
}

void PersistentSoundSystem::LogEvent(const char* message, const Request& request) const {
    if (!m_config->LogSoundEvents) return;
    m_logger->Info(message, {{CEParamNameS::SoundEventType, request.SoundEventType},
                             {CEParamNameS::SoundGroupType, request.SoundGroupType},
                             {CEParamNameI::EntityId, request.Identifier}});
}

void UseSoundSystem(Container& services) {
    services.Bind<SoundSceneInstallerConfig>().FromInstance(
        BuiltInResources::Current().Load<SoundSceneInstallerConfig>(SoundSceneInstallerConfig::NAME));
    services.BindInterfacesAndSelfTo<PersistentSoundSystem>();
    services.BindInterfacesAndSelfTo<SoundSystemLocator>().NonLazy();
}

// Binds the bank loader that the constructor of PersistentSoundSystem asks for, so UseSoundSystem
// depends on this one too.
void UseAudioEngine(Container& services) {
    const auto config =
        BuiltInResources::Current().Load<AudioEngineInstallerConfig>(AudioEngineInstallerConfig::NAME);
    services.Bind<AudioEngineVCAPaths>().FromInstance(
        std::make_shared<AudioEngineVCAPaths>(config->BusPaths));
    services.Bind<AudioEngineAssetCatalogBankLoader>().FromInstance(
        std::make_shared<AudioEngineAssetCatalogBankLoader>(InstallationFolder() / "content/sounds"));
    services.BindInterfacesAndSelfTo<AudioEngineMasterBanksLoader>().WithArguments(config->MasterBanks);
    services.BindInterfacesTo<PersistentVCAVolumeController>();
}

}  // namespace zarn
