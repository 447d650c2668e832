#include "client/battle/selection/PressedPlace.h"

#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

void PressedPlace::Press(Vector2 point) {
    m_point = point;
    m_ground.reset();
    m_unit.reset();
    const std::optional<PickedEntity> picked = EntitySelectionHelper::TryGetEntity(point);
    if (picked && !picked->Entity) m_ground = picked->Point;
    if (picked && dynamic_cast<ClientUnit*>(picked->Entity)) m_unit = picked->Entity->EntityReference();
}

ClientUnit* PressedPlace::Unit() const {
    auto* const unit = m_unit ? static_cast<ClientUnit*>(m_unit->TryGetEntity()) : nullptr;
    return unit && unit->IsCanSelectable() ? unit : nullptr;
}

bool PressedPlace::WasUnitAt(Vector2 point) const {
    return Unit() && glm::distance(point, m_point) <= Gestures().Settings.UnitSelectionSpotRadiusInPixels();
}

std::optional<PickedEntity> PressedPlace::Pick() const {
    if (ClientUnit* const unit = Unit()) return PickedEntity{unit, unit->Position()};
    if (m_ground) return PickedEntity{nullptr, *m_ground};
    return EntitySelectionHelper::TryGetEntity(m_point);
}

}  // namespace zarn::view
