#pragma once
#include "client/sound/SoundSystem.h"

namespace zarn {

/// Notes which sounds are asked for, in place of playing them.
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

}  // namespace zarn
