#pragma once
#include <memory>
#include <optional>
#include <string_view>

#include "platform/draw/Picture.h"

namespace zarn::art {

struct PortraitOptions {
    int Size = 128;                  // pixels from side to side
    std::optional<Color> SideColor;  // unless it is given, that of the model's faction
    /// How much of the model's height is seen, from the top: less than 1 for a talking head.
    float Part = 1;
    /// A clip whose last pose is shown; none for the rest.
    std::string_view Clip;
};

/// A model seen from the front and a little above, on a clear ground: for icons and talking heads.
std::shared_ptr<Picture> RenderPortrait(std::string_view model, const PortraitOptions& options = {});

/// A scene of content/models from a little above the heads, 16 by 9, on a clear ground.
std::shared_ptr<Picture> RenderScene(std::string_view scene, int width);

}  // namespace zarn::art
