/*
 * Fills the rows that tell what a piece of equipment gives its wearer. The list passes its data to
 * FillRow with a callback that fills one line, and the line turns a field and its number into
 * localized texts, with the value provider wording the bonus.
 */
#include "client/meta/entity/info/EquipmentLines.h"

#include "client/data/army/stats/DeltaFieldValueProvider.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/FillRow.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::entity {
namespace {

constexpr char LOCK_ICON[] = "<size=30><sprite name=\"icon_lock\"></size>";

const TemplateClass<DeltaFieldEquipmentView> kDeltaFieldEquipmentView;
const TemplateClass<DeltaFieldsEquipmentView> kDeltaFieldsEquipmentView;

}  // namespace

void DeltaFieldEquipmentView::Fill(const DeltaFieldEquipmentData& data,
                                   const DeltaFieldValueProvider& values) const {
    const ArmyField& field = *data.Field;
    m_name->SetText(Localized(field.Name));
    // kNoTextId marks a field without a description: its label is switched off and no text is
    // looked up.
    m_subName->Object().SetActive(field.Description != kNoTextId);
    if (field.Description != kNoTextId) m_subName->SetText(Localized(field.Description));
    m_value->SetText(values.BonusText(field, data.Value));
    m_level->Object().SetActive(data.Set.has_value());
    if (data.Set) {
        // An inactive level 3 gets the lock in front of its text, an active one the text alone.
        m_level->SetText((data.Set->IsActive ? "" : LOCK_ICON) +
                         Localized(LocalizationStringIds::LVL_0, data.Set->Level));
    }
    // Has to follow the texts and switches above, so that it works from what the line now shows.
    LayoutOf(Object())->Recalculate();
    Object().GetComponent<UIButton>()->HintStringId = field.Hint;
}

void DeltaFieldsEquipmentView::SetData(const std::vector<DeltaFieldEquipmentData>& fields,
                                       const DeltaFieldValueProvider& values) {
    FillRow(
        "Entity/EquipmentLine", fields, m_lines, Object().GetTransform(),
        [&](const DeltaFieldEquipmentData& data, DeltaFieldEquipmentView& line) { line.Fill(data, values); });
}

}  // namespace zarn::entity
