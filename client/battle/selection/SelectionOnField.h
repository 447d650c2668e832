#pragma once
#include <map>

#include "client/battle/entities/Neighbours.h"
#include "client/battle/selection/UnitSelection.h"

namespace zarn::view {

/// The selection as the entities know it. It keeps a ring under each one that is selected; an aircraft also
/// has a line down to the ground.
class SelectionOnField final : public ISelection {
 public:
    explicit SelectionOnField(UnitSelection& selection) : m_selection(selection) {}

    void Deselect(ClientUnit& unit) override { m_selection.Deselect(unit); }
    void Remove(ClientUnit& unit) override { m_selection.Remove(unit); }
    void Remove(ClientBuilding& building) override { m_selection.Remove(building); }
    void RegisterRebornUnit(ClientUnit& unit) override { m_selection.RegisterRebornUnit(unit); }
    void TieUpUnit(int unitOldId, ClientUnit& unitNew) override { m_selection.TieUpUnit(unitOldId, unitNew); }

    void ShowMarker(ClientUnit& unit) override;
    void ShowMarker(ClientBuilding& building) override;
    void HideMarker(ClientEntity& entity) override;
    void DestroyMarkers();

 private:
    SceneObject& Show(ClientEntity& entity, float scale);

    UnitSelection& m_selection;
    std::map<const ClientEntity*, Live<SceneObject>> m_markers;
};

}  // namespace zarn::view
