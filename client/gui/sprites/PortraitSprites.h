#pragma once

namespace zarn::PortraitSprites {

/// Pixels from side to side; fewer in tests that draw no pictures.
inline int PortraitSize = 384, SceneWidth = 1920;

}  // namespace zarn::PortraitSprites
