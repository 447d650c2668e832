/*
 * Changes the screen's selection and its on-screen flag in an order that lets followers start with
 * a selection in place and stop before it is emptied.
 */
#include "client/meta/entity/EntityInfoScreenModel.h"

#include "shared/wire/types/EntityTypes.h"

namespace zarn::entity {

void EntityInfoScreenModel::SelectPrototype(Ref<Prototype> prototype, std::optional<GradeIndex> grade) {
    const bool isBuilding = prototype->EntityType() == EntityTypesBattleDictionary::BUILDING_TYPE;
    const GradeIndex first = isBuilding ? GradeIndex::_1 : GradeIndex::WithoutGrade;
    // The change type keeps its default, PrototypeChanged, even when the same prototype is
    // selected again.
    m_selection.SetValueAndForceNotify({std::move(prototype), grade.value_or(first)});
    m_isOnScreenNow = true;
}

void EntityInfoScreenModel::SelectGrade(GradeIndex grade) {
    // Without this, choosing the same grade again would still turn ChangeType to GradeChanged.
    if (grade == m_selection.Value().Grade) return;
    m_selection.SetValue({m_selection.Value().Prototype, grade, EntitySelectionInfoChangeType::GradeChanged});
}

void EntityInfoScreenModel::SelectItem(Ref<EquipmentLevelType> item, std::optional<int> slotIndex) {
    m_itemSelection.SetValue({std::move(item), slotIndex});
    SelectTab(EntityInfoTab::Equipment);
}

void EntityInfoScreenModel::DeselectPrototype() {
    m_isOnScreenNow = false;
    m_selection.SetValue({});
}

}  // namespace zarn::entity
