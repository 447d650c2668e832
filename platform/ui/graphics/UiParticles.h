#pragma once
#include <vector>

#include "platform/render/ParticleSystem.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {

/// Shows the particle systems on and below its object as a part of the user interface. Their units are those
/// of the element.
class UiParticles final : public Graphic {
 public:
    UiParticles() { TakesHits = false; }

    void Play();
    /// Whether there are particles, or will be.
    bool IsAlive() const;
    void Draw(Painter& painter) override;

 protected:
    void OnFirstFrame() override;

 private:
    std::vector<ParticleSystem*> Systems() const {
        return Object().GetComponentsInChildren<ParticleSystem>();
    }
};

}  // namespace zarn
