/*
 * Declares the sound system that the whole application shares and that lives on while scenes
 * change. Callers reach it as ISoundSystem, the one type in Interfaces. It keeps two pointers to
 * AudioEngineSoundSystem, so the sounds of two sets of settings can exist side by side during a
 * change of scene.
 */
#pragma once
#include <map>
#include <memory>

#include "client/sound/SoundSystem.h"
#include "core/logging/PackagesLogger.h"
#include "core/tasks/Disposable.h"
#include "platform/device/SystemLanguage.h"
#include "platform/injection/Container.h"

namespace zarn {

class AudioEngineAssetCatalogBankLoader;
class AudioEngineSoundSystem;
class PersistentLocalizationRepository;
struct SoundSceneInstallerConfig;

/// The sound system of the application. Each scene with sound settings gets sounds of its own; those of the
/// one before go on until the next scene is unloaded.
class PersistentSoundSystem : public ISoundSystem, public IInitializable, public DisposableWithCts {
 public:
    using Interfaces = Types<ISoundSystem>;
    using ISoundSystem::RaiseAudioEngineEvent;

    // Localization alone comes as Optional, so code that uses it has to allow for its absence.
    PersistentSoundSystem(std::shared_ptr<AudioEngineAssetCatalogBankLoader> bankLoader,
                          Optional<PersistentLocalizationRepository> localization,
                          std::shared_ptr<SoundSceneInstallerConfig> config,
                          std::shared_ptr<HVPackagesLoggerAdapter> logger);
    void Initialize() override;

    bool GetSoundSystemState() const override { return m_isSoundSystemReady; }
    void Raise(Request request) override;
    void Stop(const Request& request) override;
    void Update(const Request& request) override;
    bool Lasts(const Request& request) const override;
    void RaiseLoopedEventForDuration(SoundEventType type, float durationSeconds,
                                     CancellationToken token) override;
    void PauseEventsByGroup(const Groups& groups) override;
    void ResumeEventsByGroup(const Groups& groups) override;
    void StopAllEvents() override;
    // An override hides the base class's shorter overload of the same name; the using declaration
    // above keeps that one callable on this type.
    void RaiseAudioEngineEvent(std::string soundEventReference, int x, int y, bool needCallback,
                               int identifier, SoundEventPlayType playType) override;
    Task<> ReinitializeSoundSystemAsync(std::shared_ptr<const SoundsSceneSettings> settings) override;
    void RemoveAdditiveAudioEngineSystem() override;

 private:
    using Raising = std::function<Task<>(AudioEngineSoundSystem&)>;

    void DisposeInternal() override;
    void EnterScene(std::string_view name);
    SystemLanguage SoundLanguage() const;
    // Takes the callable by value, because a suspended task would otherwise refer to a temporary
    // of its caller that is gone.
    Task<> RaiseAudioEngineEventSafeAsync(Raising raise);
    Task<> PlayFor(SoundEventType type, Seconds duration, CancellationToken token);
    void LogEvent(const char* message, const Request& request) const;

    const std::shared_ptr<AudioEngineAssetCatalogBankLoader> m_bankLoader;
    const std::shared_ptr<PersistentLocalizationRepository> m_localizationRepository;
    const std::shared_ptr<SoundSceneInstallerConfig> m_config;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    // Unlike the four pointers above, these are not const and start as null.
    std::shared_ptr<AudioEngineSoundSystem> m_audioEngineSoundSystem, m_additiveAudioEngineSystem;
    // Counted by type, since a loop raised for 3 s and raised again after 2 s has to last until 5
    // s: the end of the first must not stop the second.
    std::map<SoundEventType, int> m_timedLoops;  // how many there have been
    // False from construction on, so GetSoundSystemState reports nothing as ready too early.
    bool m_isSoundSystemReady = false;
    CompositeDisposable m_sceneChanges;
};

/// After the settings of the device and the texts.
void UseSoundSystem(Container& services);
void UseAudioEngine(Container& services);

}  // namespace zarn
