/*
 * Holds what the player has selected, which is either units or one building. A new choice goes
 * through DeselectAllBut, which empties the selection and tells those who drop out; then the
 * chosen ones are entered and told, and listeners are called last. RaiseSelectionChanged marks a
 * real change with a new version, while RaiseReselection also reports a choice that changed
 * nothing. The selected group is settled after these events.
 */
#include "client/battle/selection/UnitSelection.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/units/ClientUnit.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/logging/DebugUtils.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn::view {

namespace {

bool Contains(UnitSpan units, const ClientUnit* unit) {
    return std::ranges::find(units, unit) != units.end();
}

void CheckItems(UnitSpan units) {
    if (Contains(units, nullptr)) throw ArgumentException("Argument 'units' contains null item");
}

}  // namespace

UnitSelection::UnitSelection() : m_version(ClientBattleContext::NextVersion()) {}

UnitSelectionType UnitSelection::SelectionType() const {
    if (m_selectedBuilding) return UnitSelectionType::Building;
    return m_selectedUnits.empty() ? UnitSelectionType::None : UnitSelectionType::Units;
}

void UnitSelection::SetSelectionMode(UnitSelectionMode mode) {
    if (std::exchange(m_selectionMode, mode) != mode) SafeRaise(OnSelectionModeChanged);
}

void UnitSelection::SetSelection(ClientUnit& unit) { SetSelection(std::array{&unit}); }

void UnitSelection::SetSelection(UnitSpan units) {
    if (units.empty()) return ClearSelection();
    // Checked before anything is touched, so a bad list leaves the old selection whole.
    CheckItems(units);
    Sounds().RaiseEventForUnits(SoundEventType::UnitSelect, units);
    // Forgets who was selected when he was registered as reborn; otherwise TieUpUnit would add him
    // to this new choice.
    m_rebornSelectedUnitIds.clear();
    SelectExactly(units);
    SetSelectedGroup(nullptr);
}

void UnitSelection::SetSelection(ClientBuilding& building) {
    const bool isSite = building.ProcessState() == ClientBuildingProcessState::Constructing ||
                        building.ProcessState() == ClientBuildingProcessState::Upgrading;
    Sounds().RaiseEventForBuilding(
        isSite ? SoundEventType::BuildingSelectConstruction : SoundEventType::BuildingSelect, building);
    // DeselectAllBut stands first because it has to run in any case. It also empties
    // m_selectedBuilding when the same building is chosen again, which is why that is set anew
    // below.
    const bool isChange = DeselectAllBut({}, &building) || !building.IsSelected();
    m_selectedBuilding = &building;
    HVSafeInvoke([&] { building.OnSelected(); });
    if (isChange) RaiseSelectionChanged();
    SetSelectedGroup(nullptr);
}

void UnitSelection::SelectExactly(UnitSpan units) {
    std::vector chosen(units.begin(), units.end());  // they may be those that are selected now
    std::erase_if(chosen, &ClientUnit::IsSlotIn);
    // With A and B selected, choosing B and C tells A that he is out, and B and C that they are
    // in. Choosing B and A changes the order alone: nobody is deselected or new, so just the
    // reselection is raised.
    bool isChange = DeselectAllBut(chosen);
    for (ClientUnit* unit : chosen) {
        // The list was emptied above, so this catches a unit that is named twice.
        if (Contains(m_selectedUnits, unit)) continue;
        m_selectedUnits.push_back(unit);
        // Asked before OnSelected, after which the answer would no longer tell who is new.
        isChange |= !unit->IsSelected();
        HVSafeInvoke([&] { unit->OnSelected(); });
    }
    if (isChange) RaiseSelectionChanged();
    if (!chosen.empty()) RaiseReselection(chosen);
}

/// Empties the selection; those that are spared are not told. Says whether anybody was.
bool UnitSelection::DeselectAllBut(UnitSpan units, const ClientBuilding* building) {
    DebugUtils::AssertMainThread();
    bool isAnyDeselected = false;
    const auto deselect = [&](auto& entity) {
        isAnyDeselected = true;
        HVSafeInvoke([&] { entity.OnDeselected(); });
    };
    // Spared units leave the list as well; the caller has to enter them again.
    for (ClientUnit* unit : std::exchange(m_selectedUnits, {})) {
        if (!Contains(units, unit)) deselect(*unit);
    }
    if (ClientBuilding* const selected = std::exchange(m_selectedBuilding, nullptr);
        selected && selected != building)
        deselect(*selected);
    return isAnyDeselected;
}

void UnitSelection::AddToSelection(ClientUnit& unit) { AddToSelection(std::array{&unit}); }

void UnitSelection::AddToSelection(UnitSpan units) {
    DebugUtils::AssertMainThread();
    if (units.empty()) return ClearSelection();
    // Units cannot join a building; AddOrSetSelection replaces the building instead.
    if (m_selectedBuilding) throw Exception("Trying to add units to already selected buildings");
    CheckItems(units);
    // Whether anybody is new shows in the length: adding B and C to A and B goes from 2 to 3,
    // while adding B again leaves 2 and raises no change.
    const std::size_t count = m_selectedUnits.size();
    for (ClientUnit* unit : units) {
        if (unit->IsSlotIn()) continue;
        if (!Contains(m_selectedUnits, unit)) m_selectedUnits.push_back(unit);
        HVSafeInvoke([&] { unit->OnSelected(); });
    }
    if (m_selectedUnits.size() > count) RaiseSelectionChanged();
    RaiseReselection(units);
    // The enlarged selection no longer counts as that of a group.
    SetSelectedGroup(nullptr);
}

void UnitSelection::AddOrSetSelection(ClientUnit& unit) { AddOrSetSelection(std::array{&unit}); }

void UnitSelection::AddOrSetSelection(UnitSpan units) {
    if (SelectionType() == UnitSelectionType::Units) return AddToSelection(units);
    SetSelection(units);
}

void UnitSelection::ClearSelection() {
    SetSelectionMode(UnitSelectionMode::Replace);
    if (DeselectAllBut({})) RaiseSelectionChanged();
    m_rebornSelectedUnitIds.clear();
    SetSelectedGroup(nullptr);
}

void UnitSelection::Deselect(ClientUnit& unit) {
    DebugUtils::AssertMainThread();
    // Whoever was not selected causes no event, so this may be called for any unit.
    if (std::erase(m_selectedUnits, &unit) == 0) return;
    HVSafeInvoke([&] { unit.OnDeselected(); });
    RaiseSelectionChanged();
}

void UnitSelection::Remove(ClientUnit& unit) {
    Deselect(unit);
    GroupUnits* const group = unit.Group();
    if (!group) return;
    Leave(unit, *group);
    // SetSelectedGroup tells of the group itself, so the event below is for the other cases and
    // listeners hear of it once.
    if (group == m_selectedGroup && group->IsEmpty()) return SetSelectedGroup(nullptr);
    SafeRaise(OnGroupUnitsChanged, group->Index());
}

void UnitSelection::Remove(ClientBuilding& building) {
    // The comparison guards the call: removing some other building leaves the selection alone.
    if (&building == m_selectedBuilding && DeselectAllBut({})) RaiseSelectionChanged();
}

void UnitSelection::RaiseSelectionChanged() {
    // Version and workers are brought up to date first, so that listeners already read the new
    // values.
    m_version = ClientBattleContext::NextVersion();
    RecountWorkers();
    SafeRaise(OnSelectionChanged);
}

void UnitSelection::RaiseReselection(UnitSpan units) {
    RecountWorkers();
    SafeRaise(OnReselectionUnitsChanged, units);
}

void UnitSelection::RecountWorkers() {
    // True for an empty selection too, which is the value that Reset sets.
    m_isWorkersOnly = std::ranges::all_of(
        m_selectedUnits, [](const ClientUnit* unit) { return ClientUnitHelper::IsWorker(*unit); });
}

// Goes back to the start silently: neither entities nor listeners are told.
void UnitSelection::Reset() {
    m_selectionMode = UnitSelectionMode::Replace;
    m_selectedUnits.clear();
    m_selectedBuilding = nullptr;
    m_isWorkersOnly = true;
    m_version = ClientBattleContext::NextVersion();
    for (GroupUnits& group : m_groups) {
        // Keeps the number and drops everything else, so the version has to be set again
        // afterwards.
        group = {group.Index()};
        group.m_version = m_version;
    }
    m_selectedGroup = nullptr;
    m_rebornSelectedUnitIds.clear();
    m_rebornUnits.clear();
}

}  // namespace zarn::view
