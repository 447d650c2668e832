#pragma once
#include <memory>

#include "client/sound/SoundTypes.h"
#include "platform/injection/Lifecycle.h"
#include "platform/tasks/Task.h"

namespace zarn {

struct SoundsSceneSettings;

/// Plays what happens in the game. What cannot be played is logged and dropped. Main thread only.
class ISoundSystem {
 public:
    using Request = AudioEnginePlayEventParams;
    using Groups = std::vector<SoundsGroupType>;

    virtual ~ISoundSystem() = default;

    /// False while the sounds of a new scene are on their way.
    virtual bool GetSoundSystemState() const = 0;

    /// Waits for banks that are loading. A kept sound of the same key fades out.
    virtual void Raise(Request request) = 0;
    virtual void Stop(const Request& request) = 0;
    /// Throws HVKeyNotFoundException for a sound that the scene does not know.
    virtual void Update(const Request& request) = 0;
    /// Whether it would go on until it is stopped. False for a sound that the scene does not know.
    virtual bool Lasts(const Request& request) const = 0;

    void RaiseEvent(SoundEventType type);
    void RaiseEvent(SoundEventType type, SoundValues values);
    void RaiseEvent(SoundEventType type, const Transform& target);
    void RaiseEvent(int identifier, SoundsGroupType group, SoundEventType type,
                    Vector3 position = Vector3(0));
    void RaiseEvent(int identifier, SoundsGroupType group, SoundEventType type, const Transform& target);
    void RaiseEvent(int identifier, SoundsGroupType group, SoundEventType type, const Transform& target,
                    EntityMaterial material);
    void RaiseEventWithDynamicParams(SoundsGroupType group, SoundEventType type, const Transform& target,
                                     SoundValues values);
    void RaiseEventWithDynamicParams(int identifier, SoundsGroupType group, SoundEventType type,
                                     SoundValues values);
    void RaiseEventWithDynamicParams(int identifier, SoundsGroupType group, SoundEventType type,
                                     const Transform& target, SoundValues values);
    void RaiseGlobalMusicEvent(int identifier, SoundsGroupType group, SoundEventType type,
                               SoundValues values = {});
    /// Stops it after so much game time, or when the token is cancelled.
    virtual void RaiseLoopedEventForDuration(SoundEventType type, float durationSeconds,
                                             CancellationToken token) = 0;

    void UpdateEventParams(int identifier, SoundsGroupType group, SoundEventType type, SoundValues values);
    void UpdateEventParams(int identifier, SoundsGroupType group, SoundEventType type,
                           const Transform& target, SoundValues values);

    void StopEvent(SoundEventType type);
    void StopEvent(int identifier, SoundsGroupType group, SoundEventType type);
    void StopEvent(int identifier, SoundsGroupType group, SoundEventType type, const Transform& target);
    void StopGlobalMusicEvent(int identifier, SoundsGroupType group, SoundEventType type) {
        StopEvent(identifier, group, type);
    }

    void PauseAllEvents() { PauseEventsByGroup(AllGroups()); }
    void ResumeAllEvents() { ResumeEventsByGroup(AllGroups()); }
    virtual void PauseEventsByGroup(const Groups& groups) = 0;
    virtual void ResumeEventsByGroup(const Groups& groups) = 0;
    /// At once, also the music.
    virtual void StopAllEvents() = 0;

    /// Plays an event of a bank by its path, without sound data, on the ground at x and y.
    virtual void RaiseAudioEngineEvent(std::string soundEventReference, int x, int y, bool needCallback,
                                       int identifier, SoundEventPlayType playType) = 0;
    void RaiseAudioEngineEvent(std::string soundEventReference, bool needCallback, int identifier,
                               SoundEventPlayType playType) {
        RaiseAudioEngineEvent(std::move(soundEventReference), 0, 0, needCallback, identifier, playType);
    }
    /// In milliseconds; 0 for an unknown event.
    static int TryGetEventLength(std::string_view eventReference);
    static std::optional<std::string> TryGetEventPath(std::string_view eventReference);

    /// Changes to other sound data. The sounds of the former go on until it is removed.
    virtual Task<> ReinitializeSoundSystemAsync(std::shared_ptr<const SoundsSceneSettings> settings) = 0;
    virtual void RemoveAdditiveAudioEngineSystem() = 0;

 private:
    static Groups AllGroups();
};

/// Leads to the sound system from what has no services, such as a button.
class SoundSystemLocator : public IDisposable {
 public:
    explicit SoundSystemLocator(std::shared_ptr<ISoundSystem> soundSystem)
        : m_soundSystem(std::move(soundSystem)) {
        s_instance = this;
    }
    ~SoundSystemLocator() override { SoundSystemLocator::Dispose(); }
    void Dispose() override {
        if (s_instance == this) s_instance = nullptr;
    }

    /// Null as long as the application has no sound.
    static SoundSystemLocator* Instance() { return s_instance; }
    ISoundSystem& SoundSystem() const { return *m_soundSystem; }

 private:
    static inline SoundSystemLocator* s_instance = nullptr;
    const std::shared_ptr<ISoundSystem> m_soundSystem;
};

/// Silent where there is no locator, and for None.
inline void PlaySound(SoundEventType sound) {
    const SoundSystemLocator* locator = SoundSystemLocator::Instance();
    if (locator && sound != SoundEventType{}) locator->SoundSystem().RaiseEvent(sound);
}
inline void StopSound(SoundEventType sound) {
    if (const SoundSystemLocator* locator = SoundSystemLocator::Instance())
        locator->SoundSystem().StopEvent(sound);
}

}  // namespace zarn
