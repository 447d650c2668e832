#pragma once

namespace zarn {
class Transform;
}

namespace zarn::view {

/// Puts the drifting clouds over the middle of a map of that size. They are seen from far away.
void MakeClouds(Transform& parent, int width, int height);

}  // namespace zarn::view
