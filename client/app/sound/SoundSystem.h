#pragma once
#include <memory>

#include "platform/injection/Lifecycle.h"

namespace zarn {

enum class SoundEventType : int;

/// Plays what happens in the game.
class ISoundSystem {
 public:
    virtual ~ISoundSystem() = default;
    virtual void RaiseEvent(SoundEventType soundEventType) = 0;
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

}  // namespace zarn
