/*
 * Holds the sound and vibration choices of the device as observable settings that write themselves
 * to the preferences when set; a volume above zero is what counts as enabled.
 */
#pragma once
#include "client/app/config/Setting.h"

namespace zarn {

/// What the player wants to hear and feel on this device.
class PersistentDeviceSoundRepository {
 public:
    static constexpr float DEFAULT_VOLUME = 0.8f;

    explicit PersistentDeviceSoundRepository(const std::shared_ptr<ClientPrefs>& prefs)
        : Vibro(prefs, PrefKeysB::Vibro, true),
          Notifications(prefs, PrefKeysB::Notifications, true),
          MusicVolume(prefs, PrefKeysF::MusicVolume, DEFAULT_VOLUME, &IsVolume),
          SoundVolume(prefs, PrefKeysF::SoundVolume, DEFAULT_VOLUME, &IsVolume) {}

    Setting<bool> Vibro, Notifications;
    Setting<float> MusicVolume, SoundVolume;
    bool IsMusicEnabled() const { return MusicVolume.Value() > 0; }
    bool IsSoundEnabled() const { return SoundVolume.Value() > 0; }

 private:
    // Setting applies this to what it reads: a stored 1.5 gives way to 0.8.
    static bool IsVolume(float volume) { return volume >= 0 && volume <= 1; }
};

}  // namespace zarn
