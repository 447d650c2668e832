#pragma once
#include "platform/render/Camera.h"

namespace zarn::view {

/// Asks the camera of its object for a picture of the depths, which shaders can then read.
class Depth final : public Component {
 private:
    void OnFirstFrame() override { Object().GetComponent<Camera>()->HasDepthTexture = true; }
};

}  // namespace zarn::view
