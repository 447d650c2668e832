/*
 * Keeps the numbered groups of units and which of them is selected. Join and Leave move a unit,
 * give the groups touched a new version and tell the unit; a unit is in one group at most, as Join
 * takes him out of his former one. The indexes of changed groups are gathered meanwhile, and
 * listeners hear of them through RaiseGroupsChanged once the lists are right. Units about to be
 * reborn are noted by id, so that TieUpUnit can give their successors the same group and
 * selection.
 */
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/units/ClientUnit.h"
#include "core/logging/DebugUtils.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn::view {

GroupUnits& UnitSelection::GetGroup(int groupIndex) {
    DebugUtils::AssertMainThread();
    // Groups are counted from 1, so group 1 lies at m_groups[0].
    if (groupIndex < 1 || groupIndex > UNIT_GROUP_CAPACITY)
        throw IndexOutOfRangeException(fmt::format("Group index = {}", groupIndex));
    return m_groups[groupIndex - 1];
}

void UnitSelection::SetSelection(int groupIndex) {
    GroupUnits& group = GetGroup(groupIndex);
    if (group.IsEmpty()) return ClearSelection();
    SelectExactly(group.Units());
    // Comes after SelectExactly and also when that chose nobody: a group whose members are all
    // slotted in becomes the selected one beside an empty selection.
    SetSelectedGroup(&group);
}

void UnitSelection::SaveUnitsAsGroup(UnitSpan units, int groupIndex) {
    GroupUnits& group = GetGroup(groupIndex);
    const std::vector members(units.begin(), units.end());  // they may be a group's own
    // The group itself is named from the start, so listeners hear of it even when nobody joins.
    GroupIndexes changed{groupIndex};
    Empty(group);
    for (ClientUnit* unit : members) Join(*unit, group, changed);
    // Who comes back into a battle gets the groups back, and no selection.
    const bool isSelected = std::ranges::any_of(members, &ClientUnit::IsSelected);
    RaiseGroupsChanged(changed, isSelected ? &group : nullptr);
    SafeRaise(group.IsEmpty() ? OnGroupUnitsCleared : OnGroupUnitsSaved, groupIndex);
}

void UnitSelection::AddSelectionToGroup(int groupIndex) {
    // With nothing or a building selected, there are no units to add and the group is emptied
    // instead.
    if (SelectionType() != UnitSelectionType::Units) return ClearGroup(groupIndex);
    GroupUnits& group = GetGroup(groupIndex);
    GroupIndexes changed;
    for (ClientUnit* unit : m_selectedUnits) Join(*unit, group, changed);
    if (!changed.empty()) RaiseGroupsChanged(changed, &group);
}

void UnitSelection::ClearGroup(int groupIndex) {
    GroupUnits& group = GetGroup(groupIndex);
    const bool hadMembers = !group.IsEmpty();
    Empty(group);
    // A group that was selected loses that along with its members; otherwise the selected group is
    // passed on unchanged.
    if (hadMembers) RaiseGroupsChanged({groupIndex}, &group == m_selectedGroup ? nullptr : m_selectedGroup);
}

void UnitSelection::Empty(GroupUnits& group) {
    // The list is taken out first, so a unit that looks at its group while being told finds it
    // empty already.
    for (ClientUnit* unit : std::exchange(group.m_units, {}))
        HVSafeInvoke([&] { unit->OnRemovedFromGroup(); });
    group.m_version = ClientBattleContext::NextVersion();
}

void UnitSelection::Join(ClientUnit& unit, GroupUnits& group, GroupIndexes& changed) {
    // Goes by what the unit says of its group, so OnAddedToGroup and OnRemovedFromGroup have to
    // keep that in step with the lists.
    GroupUnits* const former = unit.Group();
    if (former == &group) return;
    if (former) {
        Leave(unit, *former);
        changed.insert(former->Index());
    }
    group.m_units.push_back(&unit);
    group.m_version = ClientBattleContext::NextVersion();
    changed.insert(group.Index());
    HVSafeInvoke([&] { unit.OnAddedToGroup(group); });
}

void UnitSelection::Leave(ClientUnit& unit, GroupUnits& group) {
    std::erase(group.m_units, &unit);
    group.m_version = ClientBattleContext::NextVersion();
    HVSafeInvoke([&] { unit.OnRemovedFromGroup(); });
}

/// Each group is told of once, also when it gains or loses the selection.
void UnitSelection::RaiseGroupsChanged(GroupIndexes changed, GroupUnits* selectedGroup) {
    // SetSelectedGroup tells of both groups itself, so they are struck off here. If selected units
    // of the selected group 1 are saved as group 2, changed holds 1 and 2; both are told there and
    // the loop below has nothing left.
    if (selectedGroup != m_selectedGroup) {
        for (const GroupUnits* group : {m_selectedGroup, selectedGroup}) {
            if (group) changed.erase(group->Index());
        }
        SetSelectedGroup(selectedGroup);
    }
    for (const int index : changed) SafeRaise(OnGroupUnitsChanged, index);
}

void UnitSelection::SetSelectedGroup(GroupUnits* group) {
    if (group == m_selectedGroup) return;
    // The member already holds the new group when the former one is told, so listeners see the
    // final state from the first event on.
    for (GroupUnits* touched : {std::exchange(m_selectedGroup, group), group}) {
        if (!touched) continue;
        touched->m_isSelected = touched == group;
        SafeRaise(OnGroupUnitsChanged, touched->Index());
    }
}

void UnitSelection::RegisterRebornUnit(ClientUnit& unit) {
    if (unit.IsSelected()) m_rebornSelectedUnitIds.insert(unit.Id());
    // A second registration keeps the group that was noted first.
    if (m_rebornUnits.contains(unit.Id())) return HVLogger::Error("Unit was registered already as reborn");
    if (unit.Group()) m_rebornUnits[unit.Id()] = unit.Group()->Index();
}

void UnitSelection::TieUpUnit(int unitOldId, ClientUnit& unit) {
    // The player may have turned to a building meanwhile.
    if (m_rebornSelectedUnitIds.erase(unitOldId) > 0 && !m_selectedBuilding) AddToSelection(unit);
    const auto grouped = m_rebornUnits.find(unitOldId);
    if (grouped == m_rebornUnits.end()) return;
    GroupIndexes changed;
    Join(unit, GetGroup(grouped->second), changed);
    // Read after AddToSelection, which may have ended the group's selection; the group that the
    // unit rejoins does not become selected by this.
    RaiseGroupsChanged(changed, m_selectedGroup);
}

}  // namespace zarn::view
