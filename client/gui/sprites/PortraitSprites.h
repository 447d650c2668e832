#pragma once

namespace zarn::PortraitSprites {

/// Pixels from side to side; fewer in tests that draw no pictures.
inline int PortraitSize = 384, SceneWidth = 1920;

/// Lists show many heads at once. So each is drawn in a frame of its own, and is clear until then: these are
/// still to come.
inline int HeadsToCome = 0;

}  // namespace zarn::PortraitSprites
