#pragma once
#include <map>

#include "client/sound/SoundSystem.h"

namespace zarn {

/// Notes which sounds are asked for, in place of playing them.
class SoundLog final : public ISoundSystem {
 public:
    std::vector<Request> Raised;
    /// The last one of each kind at each place that nobody has stopped since.
    using Place = std::variant<int, const SceneObject*>;
    std::map<std::tuple<SoundsGroupType, SoundEventType, Place>, Request> NotStopped;

    bool GetSoundSystemState() const override { return true; }
    void Raise(Request request) override {
        if (request.Target && !request.Target->IsActiveSelf()) return;  // nobody would hear it
        NotStopped.insert_or_assign(KeyOf(request), request);
        Raised.push_back(std::move(request));
    }
    void Stop(const Request& request) override { NotStopped.erase(KeyOf(request)); }
    void Update(const Request&) override {}
    /// As the game's own data says, where the client has it.
    bool Lasts(const Request& request) const override {
        const SoundSystemLocator* const usual = SoundSystemLocator::Instance();
        return usual && usual->SoundSystem().Lasts(request);
    }
    void RaiseLoopedEventForDuration(SoundEventType, float, CancellationToken) override {}
    void PauseEventsByGroup(const Groups&) override {}
    void ResumeEventsByGroup(const Groups&) override {}
    void StopAllEvents() override { NotStopped.clear(); }
    void RaiseAudioEngineEvent(std::string, int, int, bool, int, SoundEventPlayType) override {}
    Task<> ReinitializeSoundSystemAsync(std::shared_ptr<const SoundsSceneSettings>) override { co_return; }
    void RemoveAdditiveAudioEngineSystem() override {}

 private:
    static std::tuple<SoundsGroupType, SoundEventType, Place> KeyOf(const Request& request) {
        const Place place = request.Target ? Place(&*request.Target) : request.Identifier;
        return {request.SoundGroupType, request.SoundEventType, place};
    }
};

}  // namespace zarn
