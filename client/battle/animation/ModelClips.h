#pragma once

#include "client/battle/animation/AbstractEntityAnimation.h"

namespace zarn::inline battle {
struct UnitType;
}

namespace zarn::view {

/// Absent where the object's model has no clip of that name.
AnimationData ClipOf(const SceneObject& object, const char* name);

/// Gives a unit's template the kind of animation that its model has clips for; see content/models/README.md.
void AddUnitAnimation(SceneObject& object, const UnitType& type);

}  // namespace zarn::view
