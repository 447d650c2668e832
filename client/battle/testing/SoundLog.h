#pragma once
#include "client/battle/entities/CoreSoundSystemHelper.h"
#include "client/sound/SoundSystem.h"

namespace zarn::view {

/// Notes which sounds a battle asks for, in place of playing them.
class SoundLog final : public ISoundSystem {
 public:
    std::vector<Request> Raised;

    bool GetSoundSystemState() const override { return true; }
    void Raise(Request request) override { Raised.push_back(std::move(request)); }
    void Stop(const Request&) override {}
    void Update(const Request&) override {}
    void RaiseLoopedEventForDuration(SoundEventType, float, CancellationToken) override {}
    void PauseEventsByGroup(const Groups&) override {}
    void ResumeEventsByGroup(const Groups&) override {}
    void StopAllEvents() override {}
    void RaiseAudioEngineEvent(std::string, int, int, bool, int, SoundEventPlayType) override {}
    Task<> ReinitializeSoundSystemAsync(std::shared_ptr<const SoundsSceneSettings>) override { co_return; }
    void RemoveAdditiveAudioEngineSystem() override {}
};

/// For as long as it lasts, the battle is heard by the log alone.
class Listening {
 public:
    std::vector<ISoundSystem::Request>& Raised() { return m_log->Raised; }

 private:
    CoreSoundSystemHelper* const m_usual = CoreSoundSystemHelper::Instance;
    const std::shared_ptr<SoundLog> m_log = std::make_shared<SoundLog>();
    const CoreSoundSystemHelper m_logging{m_log};
    const Subscription m_restoring{[this] { CoreSoundSystemHelper::Instance = m_usual; }};
};

}  // namespace zarn::view
