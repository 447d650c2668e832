// Ready, but the game does not use it yet.
#pragma once
#include "platform/ui/graphics/Image.h"

namespace zarn {

/// Lets touches pass through the transparent parts of the image on its object.
class AlphaThresholdSetter final : public Component {
 public:
    float ThresholdOnAwake = 0;

 protected:
    void OnCreated() override {
        Image* const image = Object().GetComponent<Image>();
        if (!image) throw NullReferenceException("AlphaThresholdSetter needs an image on its object");
        image->MinimumAlphaForHits = ThresholdOnAwake;
    }
};

}  // namespace zarn
