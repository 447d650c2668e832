#include "client/meta/entity/info/StatRows.h"

#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/FillRow.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::entity {
namespace {
const TemplateClass<ArmyEntityInfoScreenDeltaFieldView> kArmyEntityInfoScreenDeltaFieldView;
const TemplateClass<EntityInfoDeltaFieldsGroupView> kEntityInfoDeltaFieldsGroupView;
const TemplateClass<EntityInfoStatsTabView> kEntityInfoStatsTabView;
}  // namespace

void ArmyEntityInfoScreenDeltaFieldView::ConstructDeltaField(const DeltaFieldNewData& row) const {
    m_icon->Sprite = row.Sprite;
    m_name->SetText(row.Name);
    m_value->SetText(row.Value);
    if (m_description) {
        m_description->SetText(row.Description);
        m_description->Object().SetActive(!row.Description.empty());
    }
    if (m_frame) m_frame->SetActive(row.IsFramed);
    Object().GetComponent<UIButton>()->HintStringId = row.Hint;
}

void EntityInfoDeltaFieldsGroupView::Fill(const DeltaFieldGroupedData& group) {
    m_title->SetText(group.Name);
    m_title->Object().SetActive(!group.Name.empty());
    FillRow("Entity/StatRow", group.Fields, m_rows, Object().GetTransform(),
            [](const DeltaFieldNewData& field, ArmyEntityInfoScreenDeltaFieldView& row) {
                row.ConstructDeltaField(field);
            });
}

void EntityInfoStatsTabView::Fill(const std::vector<DeltaFieldGroupedData>& groups) {
    FillRow(
        "Entity/StatsGroup", groups, m_groups, Object().GetTransform(),
        [](const DeltaFieldGroupedData& data, EntityInfoDeltaFieldsGroupView& group) { group.Fill(data); });
}

}  // namespace zarn::entity
