/*
 * Fills the device's switches and volumes from the stored preferences, passing a default along
 * with each key.
 */
#include "client/app/config/DeviceSound.h"

namespace zarn {

void PersistentDeviceSoundRepository::Load() {
    m_vibro = m_prefs->GetKey(PrefKeysB::Vibro, true);
    m_notifications = m_prefs->GetKey(PrefKeysB::Notifications, true);
    m_musicVolume = LoadVolume(PrefKeysF::MusicVolume);
    m_soundVolume = LoadVolume(PrefKeysF::SoundVolume);
}

float PersistentDeviceSoundRepository::LoadVolume(PrefKeysF key) const {
    const float volume = m_prefs->GetKey(key, DEFAULT_VOLUME);
    // Both ends count as valid, so a stored 0 stays 0; NaN fails the comparison and gives the
    // default.
    if (volume >= 0 && volume <= 1) return volume;
    HVLogger::Warning("A stored volume is out of range", {{CEParamNameS::ElementKey, key}});
    return DEFAULT_VOLUME;
}

}  // namespace zarn
