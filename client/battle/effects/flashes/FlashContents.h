#pragma once

#include <algorithm>
#include <vector>

#include "platform/animation/Animation.h"
#include "platform/render/ParticleSystem.h"

namespace zarn::view {

/// What moves in a flash.
struct FlashContents {
    std::vector<ParticleSystem*> ParticleSystems;
    std::vector<Animation*> Animations;

    /// The children of an object that is being created are not active yet.
    static FlashContents Of(const SceneObject& flash) {
        return {flash.GetComponentsInChildren<ParticleSystem>(Inactive::Include),
                flash.GetComponentsInChildren<Animation>(Inactive::Include)};
    }

    /// In seconds: that of the longest clip, or what `lifeOf` says of a particle system if that is more.
    float Lifetime(auto lifeOf) const {
        float longest = 0;
        for (const ParticleSystem* system : ParticleSystems) longest = std::max(longest, lifeOf(*system));
        for (const Animation* animation : Animations) {
            for (const auto& state : animation->States()) longest = std::max(longest, state->Length());
        }
        return longest;
    }

    void SetEmission(bool isOn) const {
        for (ParticleSystem* system : ParticleSystems) system->Emission.Enabled = isOn;
    }

    void Play() const {
        SetEmission(true);
        for (ParticleSystem* system : ParticleSystems) system->Play(false);
        for (Animation* animation : Animations) animation->Play();
    }

    void StopAnimations() const {
        for (Animation* animation : Animations) animation->Stop();
    }

    void Clear() const {
        for (ParticleSystem* system : ParticleSystems) {
            system->Stop(false);
            system->Clear(false);
        }
        StopAnimations();
    }
};

}  // namespace zarn::view
