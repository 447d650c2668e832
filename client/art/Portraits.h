#pragma once
#include <memory>
#include <string_view>

#include "platform/draw/Picture.h"

namespace zarn::art {

struct PortraitOptions {
    int Size = 128;  // pixels from side to side
    Color SideColor{0.2f, 0.45f, 0.95f};
    /// How much of the model's height is seen, from the top: less than 1 for a talking head.
    float Part = 1;
    /// A clip whose last pose is shown; none for the rest.
    std::string_view Clip;
};

/// A model seen from the front and a little above, on a clear ground: for icons and talking heads.
std::shared_ptr<Picture> RenderPortrait(std::string_view model, const PortraitOptions& options = {});

}  // namespace zarn::art
