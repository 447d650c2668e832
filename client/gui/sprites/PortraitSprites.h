#pragma once

namespace zarn::PortraitSprites {

/// Pixels from side to side.
inline int PortraitSize = 384, SceneWidth = 1920;

}  // namespace zarn::PortraitSprites
