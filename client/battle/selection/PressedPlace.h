#pragma once
#include "client/battle/selection/EntitySelectionHelper.h"

namespace zarn::view {

/// A unit or the ground that is pressed is meant, however far units walk until the finger is lifted.
class PressedPlace {
 public:
    void Press(Vector2 point);
    /// Whether a unit was pressed just there, which still lives and can be seen.
    bool WasUnitAt(Vector2 point) const;
    /// Whatever else was pressed is looked for anew.
    std::optional<PickedEntity> Pick() const;

 private:
    ClientUnit* Unit() const;

    Vector2 m_point{0};
    std::optional<Vector3> m_ground;
    std::optional<ClientEntityReference> m_unit;
};

}  // namespace zarn::view
