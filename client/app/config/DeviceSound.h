#pragma once
#include <memory>

#include "client/app/config/ClientPrefs.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {

/// What the player wants to hear and feel on this device. Every change is saved at once.
class PersistentDeviceSoundRepository {
 public:
    static constexpr float DEFAULT_VOLUME = 0.8f;

    explicit PersistentDeviceSoundRepository(std::shared_ptr<ClientPrefs> prefs)
        : m_prefs(std::move(prefs)) {}

    void Load();

    IReadOnlyReactiveProperty<bool>& Vibro() const { return m_vibro; }
    IReadOnlyReactiveProperty<bool>& Notifications() const { return m_notifications; }
    IReadOnlyReactiveProperty<float>& MusicVolume() const { return m_musicVolume; }
    IReadOnlyReactiveProperty<float>& SoundVolume() const { return m_soundVolume; }
    bool IsMusicEnabled() const { return m_musicVolume.Value() > 0; }
    bool IsSoundEnabled() const { return m_soundVolume.Value() > 0; }

    void SetVibro(bool value) { Change(m_vibro, PrefKeysB::Vibro, value); }
    void SetMusicVolume(float value) { Change(m_musicVolume, PrefKeysF::MusicVolume, value); }
    void SetSoundVolume(float value) { Change(m_soundVolume, PrefKeysF::SoundVolume, value); }

 private:
    template <class T>
    void Change(ReactiveProperty<T>& setting, PrefKey auto key, T value) {
        setting = value;
        m_prefs->SetKey(key, value);
        m_prefs->Save();
    }
    float LoadVolume(PrefKeysF key) const;

    const std::shared_ptr<ClientPrefs> m_prefs;
    ReactiveProperty<bool> m_vibro, m_notifications;
    ReactiveProperty<float> m_musicVolume, m_soundVolume;
};

}  // namespace zarn
