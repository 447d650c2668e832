#pragma once

namespace zarn {
class Transform;
}

namespace zarn::view {

/// Puts drifting clouds over whatever the battle's camera looks at. They are seen from far away.
void MakeClouds(Transform& parent);

}  // namespace zarn::view
