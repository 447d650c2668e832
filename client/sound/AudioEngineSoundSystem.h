#pragma once
#include <map>
#include <memory>
#include <optional>

#include "client/sound/SoundBanks.h"
#include "core/logging/PackagesLogger.h"
#include "platform/audio/AudioEngine.h"

namespace zarn {

/// The sounds of one scene: its banks, which event stands for what, and those that can still be stopped.
/// Whoever starts one of its tasks keeps it alive until the task has ended.
class AudioEngineSoundSystem {
 public:
    using Request = AudioEnginePlayEventParams;

    /// The settings may be null.
    AudioEngineSoundSystem(std::shared_ptr<const SoundsSceneSettings> settings,
                           std::shared_ptr<AudioEngineAssetCatalogBankLoader> bankLoader,
                           std::shared_ptr<HVPackagesLoggerAdapter> logger);

    Task<> InitializeAsync(SystemLanguage language, CancellationToken token);
    /// Ends its sounds at once and gives its banks back; further calls do nothing.
    void Dispose();

    Task<> RaiseEventAsync(Request request, CancellationToken token);
    Task<> PlayEventInternalAsync(std::string soundEventReference, Request request,
                                  SoundEventPlayType playType, CancellationToken token);
    void StopEvent(const Request& request);
    void StopAllEvents();
    void UpdateEvent(const Request& request);
    bool Lasts(const Request& request);
    void SetPaused(const std::vector<SoundsGroupType>& groups, bool isPaused);

    static bool AllBanksLoaded() { return AudioEngine::Current().AreAllBanksLoaded(); }

 private:
    /// By identifier, where none stands for any, and type. They belong to the settings.
    using SoundEventsRuntimeData =
        std::map<std::pair<std::optional<int>, SoundEventType>, const SoundEventData*>;
    /// By target or identifier, and type.
    using SoundEventInfo = std::pair<std::variant<int, const SceneObject*>, SoundEventType>;
    using ActiveSoundEvents = std::map<SoundEventInfo, SoundInstanceRef>;
    struct Group {
        SoundEventsRuntimeData Described;
        ActiveSoundEvents Active;
    };

    Task<> LoadBanksSafeAsync(SystemLanguage language, CancellationToken token);
    void AddCollections(const SoundsCollectionRefs& collections);
    void AddEventData(SoundsGroupType group, std::optional<int> id, const SoundEventData& data);

    static SoundEventInfo KeyOf(const Request& request);
    Group* FindGroup(const Request& request);
    const SoundEventData* FindEventData(const Request& request);
    /// A moment that needs none of the banks on their way, such as a button's.
    bool IsHeardAtOnce(const Request& request);
    void Raise(const Request& request);
    void Play(const SoundEventData& data, const Request& request);
    bool Place(SoundInstance& instance, const Request& request) const;
    bool SetParameters(SoundInstance& instance, const SoundEventData& data, const SoundValues& values) const;
    void StopAndRelease(SoundInstance& instance, SoundStop stop) const;

    const std::shared_ptr<const SoundsSceneSettings> m_settings;
    const std::shared_ptr<AudioEngineAssetCatalogBankLoader> m_bankLoader;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    std::map<SoundsGroupType, Group> m_groups;
    /// Raised while their sounds were on their way. What still goes on then is heard; a moment is over.
    std::map<std::pair<SoundsGroupType, SoundEventInfo>, Request> m_early;
    BankReferences m_loadedBanks;
    bool m_isReady = false, m_isDisposed = false;
};

}  // namespace zarn
