#pragma once
#include <set>

#include "platform/reactive/ReactiveProperty.h"
#include "shared/protocol/economy/DeltaFieldUtils.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn::entity {

class EntityInfoHidableViewAbstract;

ENUM(EntitySelectionInfoChangeType, PrototypeChanged, GradeChanged)

/// What is on show: a unit, a hero, a building at one of its levels, or a scroll.
struct EntitySelectionInfo {
    Ref<zarn::Prototype> Prototype;  // null for nothing
    GradeIndex Grade = GradeIndex::_1;
    /// What the last change was.
    EntitySelectionInfoChangeType ChangeType = EntitySelectionInfoChangeType::PrototypeChanged;

    bool IsNewPrototype() const {
        return Prototype && ChangeType == EntitySelectionInfoChangeType::PrototypeChanged;
    }
    friend bool operator==(const EntitySelectionInfo&, const EntitySelectionInfo&) = default;
};

struct EntityInfoEquipmentSelection {
    Ref<EquipmentLevelType> Item;  // null for none
    std::optional<int> SlotIndex;  // none for an item in the storage
    friend bool operator==(const EntityInfoEquipmentSelection&,
                           const EntityInfoEquipmentSelection&) = default;
};

ENUM(EntityInfoTab, Info, Stats, Equipment)

/// All that the parts of the screen know of each other. They follow its values, and start and stop with
/// IsOnScreenNow: see EntityInfoAbstractController.
class EntityInfoScreenModel {
 public:
    IReadOnlyReactiveProperty<bool>& IsOnScreenNow() const { return m_isOnScreenNow; }
    IReadOnlyReactiveProperty<EntitySelectionInfo>& Selection() const { return m_selection; }
    IReadOnlyReactiveProperty<EntityInfoTab>& TabSelection() const { return m_tabSelection; }
    IReadOnlyReactiveProperty<EntityInfoEquipmentSelection>& ItemSelection() const { return m_itemSelection; }
    /// While the player reads what the new level has brought.
    IReadOnlyReactiveProperty<bool>& IsOnUpgradeMajorLvlScreenNow() const {
        return m_isOnUpgradeMajorLvlScreenNow;
    }

    /// The player chooses a slot for an item.
    ReactiveProperty<bool> IsInDressingState;
    ReactiveProperty<bool> IsUnitPreviewFullscreenModeEnabled;
    bool IsUnitPreviewModeSwitching = false;
    /// Those that the full-screen view of the model hides.
    std::set<EntityInfoHidableViewAbstract*> ActiveViews;

    /// Also tells it when the prototype is the same. Without a grade, a building is at its first one.
    void SelectPrototype(Ref<Prototype> prototype, std::optional<GradeIndex> grade = {});
    void SelectGrade(GradeIndex grade);
    /// Also tells it when the tab is the same.
    void SelectTab(EntityInfoTab tab) { m_tabSelection.SetValueAndForceNotify(tab); }
    /// With the tab of the equipment.
    void SelectItem(Ref<EquipmentLevelType> item, std::optional<int> slotIndex);
    /// The screen's controllers have stopped before the selection is empty.
    void DeselectPrototype();
    void DeselectItem() { m_itemSelection.SetValue({}); }
    void SetUpgradeMajorLvlScreenVisibleStatus(bool isVisible) { m_isOnUpgradeMajorLvlScreenNow = isVisible; }

 private:
    ReactiveProperty<bool> m_isOnScreenNow, m_isOnUpgradeMajorLvlScreenNow;
    ReactiveProperty<EntitySelectionInfo> m_selection;
    ReactiveProperty<EntityInfoTab> m_tabSelection;
    ReactiveProperty<EntityInfoEquipmentSelection> m_itemSelection;
};

}  // namespace zarn::entity
