#pragma once
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/audio/Mixer.h"
#include "platform/audio/SoundBank.h"
#include "platform/reactive/Subscription.h"
#include "platform/scene/SceneObject.h"
#include "platform/values/Ambient.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(AudioResult, Ok, InstanceInvalid, ParameterNotFound, LabelNotFound)

enum class SoundStop { FadeOut, Immediately };

/// The volume of all events that name it.
struct SoundGroup {
    float Volume = 1;
};

/// Sounds with a place are heard from its object. The last one that was enabled counts.
class AudioListener final : public Component {
 public:
    static AudioListener* Current();

 protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// One play of an event. Once released it is on its own: it ends by itself, and then it is no longer valid.
class SoundInstance {
 public:
    const SoundEvent& Event() const { return *m_event; }
    bool IsValid() const { return m_isValid; }
    /// Whether it can be heard, or could if it were not paused; also while it fades out.
    bool IsPlaying() const;
    /// A loop goes on in silence while others like it take all places.
    bool IsSilenced() const { return m_isValid && m_event->Loops && IsCrowdedOut(); }

    /// One that is not finite is no place: the sound is heard everywhere.
    void SetPosition(Vector3 position);
    /// Takes its place from an object until that is gone. An inactive object is an error.
    void Follow(SceneObject& object);
    void Detach() { m_followed.Reset(); }

    AudioResult SetParameter(std::string_view name, float value);
    AudioResult SetParameter(std::string_view name, std::string_view label);

    /// Gives the sound to play in place of the event's own; asked at every start.
    std::function<std::shared_ptr<const Sound>()> SoundSource;

    /// Plays from the beginning.
    AudioResult Start();
    AudioResult Stop(SoundStop stop = SoundStop::FadeOut);
    AudioResult SetPaused(bool isPaused);
    AudioResult Release();

 private:
    friend class AudioEngine;
    SoundInstance(class AudioEngine& engine, std::shared_ptr<const SoundEvent> event)
        : m_engine(&engine), m_event(std::move(event)) {}
    void End();
    bool IsCrowdedOut() const;
    /// Where it is heard: -1 is left, 1 right.
    float UpdateNearness();
    void UpdateVolume();

    AudioEngine* m_engine;  // null once it is not valid
    std::shared_ptr<const SoundEvent> m_event;
    std::shared_ptr<Voice> m_voice;
    Live<SceneObject> m_followed;
    Vector3 m_position{0};
    float m_nearness = 1;  // 0: out of earshot
    std::string m_label;   // the last one set
    bool m_isValid = true, m_isPaused = false, m_isReleased = false;
};

using SoundInstanceRef = std::shared_ptr<SoundInstance>;

/// Loads sound banks and plays what is in them. It says what is true: a bank counts as loaded when it is, and
/// a sound plays for as long as it lasts, with a sound device or without.
class AudioEngine : public Ambient<AudioEngine> {
 public:
    static constexpr const char* AmbientName = "audio engine";
    enum class Output { Device, None };
    static constexpr Seconds kFadeOut{0.25};

    explicit AudioEngine(Output output = Output::None);
    ~AudioEngine();
    /// Opens the sound device with the next sound. Call it before any bank is loaded: sounds that nobody can
    /// hear are not synthesized.
    void UseDevice() { m_output = Output::Device; }

    /// Begins to load a bank in the background, and throws when there is no such file. A bank stays until it
    /// was unloaded as often as it was loaded; its sounds end with it.
    void LoadBank(const std::string& file, bool preloadsSounds = true);
    void UnloadBank(const std::string& file);
    /// No requested bank is still on its way, or none of the sounds to preload.
    bool AreAllBanksLoaded() const;
    bool AreSoundsLoading() const;

    /// By its path or its id; null when no loaded bank has it.
    std::shared_ptr<const SoundEvent> Find(std::string_view pathOrId) const;
    /// Whether none of its sounds is still to be loaded.
    bool IsLoaded(const SoundEvent& event);
    /// How long one play lasts.
    Seconds LengthOf(const SoundEvent& event);
    SoundInstanceRef Create(std::shared_ptr<const SoundEvent> event);
    /// A sound that a loaded bank has under a key; null when there is none.
    std::shared_ptr<const Sound> FindSound(std::string_view key);

    /// The paths of the events that are playing, neither paused nor crowded out by others, the oldest first.
    std::vector<std::string> Playing() const;

    SoundGroup& Group(const std::string& path) { return m_groups[path]; }

 private:
    friend class SoundInstance;
    using Sounds = std::map<std::string, std::shared_ptr<const Sound>, std::less<>>;
    struct LoadedSounds {
        Sounds Files;
        std::vector<std::exception_ptr> Failures;
    };
    struct Bank {
        int Loads = 0;
        bool Preloads = false;
        std::future<SoundBank> Reading;
        std::future<LoadedSounds> Loading;
        SoundBank Content;
        Sounds Files;  // null for one that cannot be played
    };

    static LoadedSounds LoadSounds(const SoundBank& bank, const std::vector<std::string>& files,
                                   Output output);
    void Collect(Bank& bank);
    std::shared_ptr<const Sound> SoundOf(Bank& bank, const std::string& file);
    void Update();
    Bank* BankOf(const SoundEvent& event);
    std::shared_ptr<const Sound> NextSoundOf(const SoundEvent& event);
    /// Nearer loops take the places that its event has.
    bool IsCrowdedOut(const SoundInstance& loop) const;
    bool IsOneWith(const SoundInstance& former, const SoundInstance& sound) const;
    /// Whether one that begins finds a place, if need be that of another one much farther away, which ends.
    bool MakeRoomFor(const SoundInstance& sound) const;
    std::vector<SoundInstance*> HeardBeside(const SoundInstance& sound) const;
    std::shared_ptr<Voice> Play(const SoundInstance& instance);

    Mixer m_mixer;
    Output m_output;
    bool m_hasTriedDevice = false;
    std::map<std::string, Bank> m_banks;
    std::map<std::string, SoundGroup> m_groups;
    std::map<std::string, std::size_t> m_plays;  // how often each event has been played
    std::vector<SoundInstanceRef> m_instances;
    Subscription m_step;
};

}  // namespace zarn
