#pragma once
#include "platform/ui/graphics/Graphic.h"

namespace zarn {

/// A band of light that crosses the element from the left to the right, again and again while it plays.
class ShineEffect final : public Graphic {
 public:
    ShineEffect() { TakesHits = false; }

    /// Where the band is: out of sight at both 0 and 1.
    float EffectFactor = 0;
    /// The time of one crossing.
    Seconds Duration{1};

    void Play() {
        EffectFactor = 0;
        m_isPlaying = true;
    }
    void Stop() { m_isPlaying = false; }
    void Draw(Painter& painter) override;

 protected:
    void OnUpdate() override;

 private:
    bool m_isPlaying = false;
};

}  // namespace zarn
