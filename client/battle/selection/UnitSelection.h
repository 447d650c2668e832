#pragma once
#include <array>
#include <map>
#include <set>
#include <span>
#include <vector>

#include "platform/reactive/Event.h"
#include "platform/values/Ambient.h"
#include "platform/values/Enum.h"

namespace zarn::view {

class ClientBuilding;
class ClientUnit;

ENUM(UnitSelectionType, None, Units, Building)
ENUM(UnitSelectionMode, Replace, Add)

using UnitSpan = std::span<ClientUnit* const>;

/// The units behind one of the player's numbered buttons.
class GroupUnits {
 public:
    GroupUnits(int index) : m_index(index) {}

    int Index() const { return m_index; }
    const std::vector<ClientUnit*>& Units() const { return m_units; }
    bool IsEmpty() const { return m_units.empty(); }
    bool IsSelected() const { return m_isSelected; }
    /// Grows when its members change.
    int Version() const { return m_version; }

 private:
    friend class UnitSelection;

    int m_index;
    std::vector<ClientUnit*> m_units;
    bool m_isSelected = false;
    int m_version = 0;
};

/// What the player has selected: nothing, some own units or one own building; and the groups, of which a unit
/// is in one at most. Entities leave by themselves: a building when it is hidden, a unit when it is lost.
/// Whoever is inside a mine or a building stays in his group, but cannot be selected. What a handler of an
/// event throws is logged. Main thread only.
class UnitSelection : public Ambient<UnitSelection> {
 public:
    static constexpr const char* AmbientName = "selection";
    static constexpr int UNIT_GROUP_CAPACITY = 4;

    UnitSelection();

    UnitSelectionType SelectionType() const;
    bool IsEmpty() const { return SelectionType() == UnitSelectionType::None; }
    const std::vector<ClientUnit*>& SelectedUnits() const { return m_selectedUnits; }
    ClientBuilding* SelectedBuilding() const { return m_selectedBuilding; }
    /// Also without any unit.
    bool IsWorkersOnly() const { return m_isWorkersOnly; }
    int Version() const { return m_version; }
    Event<> OnSelectionChanged;
    /// Units were chosen, if only the same again.
    Event<UnitSpan> OnReselectionUnitsChanged;

    UnitSelectionMode SelectionMode() const { return m_selectionMode; }
    void SetSelectionMode(UnitSelectionMode mode);
    Event<> OnSelectionModeChanged;

    // No units at all clear the selection.
    void SetSelection(ClientUnit& unit);
    void SetSelection(UnitSpan units);
    void SetSelection(ClientBuilding& building);
    /// These two throw while a building is selected.
    void AddToSelection(ClientUnit& unit);
    void AddToSelection(UnitSpan units);
    void AddOrSetSelection(ClientUnit& unit);
    void AddOrSetSelection(UnitSpan units);
    void ClearSelection();
    void Deselect(ClientUnit& unit);
    /// It leaves its group too.
    void Remove(ClientUnit& unit);
    void Remove(ClientBuilding& building);

    // The groups are numbered from 1; so are those of the events.
    GroupUnits& GetGroup(int groupIndex);
    GroupUnits* SelectedGroup() const { return m_selectedGroup; }
    void SetSelection(int groupIndex);
    void SaveSelectionAsGroup(int groupIndex) { SaveUnitsAsGroup(m_selectedUnits, groupIndex); }
    void SaveUnitsAsGroup(UnitSpan units, int groupIndex);
    /// Without selected units it clears the group.
    void AddSelectionToGroup(int groupIndex);
    void ClearGroup(int groupIndex);
    Event<int> OnGroupUnitsChanged, OnGroupUnitsSaved, OnGroupUnitsCleared;

    /// It dies to come back: the unit of TieUpUnit takes its place in the selection and in its group.
    void RegisterRebornUnit(ClientUnit& unit);
    void TieUpUnit(int unitOldId, ClientUnit& unit);

    /// Forgets all entities without a word to anybody: they are about to end.
    void Reset();

 private:
    using GroupIndexes = std::set<int>;

    void SelectExactly(UnitSpan units);
    bool DeselectAllBut(UnitSpan units, const ClientBuilding* building = nullptr);
    void RaiseSelectionChanged();
    void RaiseReselection(UnitSpan units);
    void RecountWorkers();

    void Empty(GroupUnits& group);
    void Join(ClientUnit& unit, GroupUnits& group, GroupIndexes& changed);
    void Leave(ClientUnit& unit, GroupUnits& group);
    void SetSelectedGroup(GroupUnits* group);
    void RaiseGroupsChanged(GroupIndexes changed, GroupUnits* selectedGroup);

    int m_version;
    UnitSelectionMode m_selectionMode{};
    std::vector<ClientUnit*> m_selectedUnits;
    ClientBuilding* m_selectedBuilding = nullptr;
    bool m_isWorkersOnly = true;

    std::array<GroupUnits, UNIT_GROUP_CAPACITY> m_groups{1, 2, 3, 4};
    GroupUnits* m_selectedGroup = nullptr;

    std::set<int> m_rebornSelectedUnitIds;
    std::map<int, int> m_rebornUnits;  // the index of the group by the id of the unit
};

/// There for as long as the battle's scene.
inline UnitSelection& PlayerSelection() { return UnitSelection::Current(); }

}  // namespace zarn::view
