#pragma once
#include "platform/render/Renderer.h"

namespace zarn {

/// Shows the elements of its object and below it among the things of the world, with perspective and depth:
/// circles of range and marks on the ground. It takes the place of a Canvas; pointers do not find them.
class WorldCanvas final : public Renderer {
 public:
    WorldCanvas() { CastsShadows = false; }

    Bounds WorldBounds() const override;
    void Draw(const Camera& camera, DrawList& list) override;
};

}  // namespace zarn
