#pragma once
#include "client/art/Landscape.h"
#include "platform/render/Camera.h"

namespace zarn::art {

/// A square map with hills, woods, a road and a lake, and a camera over it at the battle's usual height.
class SampleField {
 public:
    explicit SampleField(int size);

    SceneObject& Add(std::string_view model, Vector2 place, const Color& side, float heading = 0);
    /// Two armies that march on each other in the middle of the picture.
    void AddArmies(int units);

    const Landscape Land;
    Camera& View;
};

}  // namespace zarn::art
