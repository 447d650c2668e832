/*
 * Puts prepared stat data on the screen at three levels: the tab fills groups, each group fills
 * rows, and a row sets its icon, texts, frame and hint. FillRow makes the views from templates and
 * keeps them in lists, so a further Fill works on the same list. The tab with the description
 * builds on this and adds its background, offsets and group titles.
 */
#include "client/meta/entity/info/StatRows.h"

#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/FillRow.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::entity {
namespace {
const TemplateClass<ArmyEntityInfoScreenDeltaFieldView> kArmyEntityInfoScreenDeltaFieldView;
const TemplateClass<EntityInfoDeltaFieldsGroupView> kEntityInfoDeltaFieldsGroupView;
const TemplateClass<EntityInfoStatsTabView> kEntityInfoStatsTabView;
const TemplateClass<EntityInfoStatsWithInfoTabView> kEntityInfoStatsWithInfoTabView;
}  // namespace

void ArmyEntityInfoScreenDeltaFieldView::ConstructDeltaField(const DeltaFieldNewData& row) const {
    m_icon->Sprite = row.Sprite;
    m_name->SetText(row.Name);
    m_value->SetText(row.Value);
    // Not every row template has a description or a frame, so these two are checked. An empty
    // description is hidden, so that it takes no room.
    if (m_description) {
        m_description->SetText(row.Description);
        m_description->Object().SetActive(!row.Description.empty());
    }
    if (m_frame) m_frame->SetActive(row.IsFramed);
    Object().GetComponent<UIButton>()->HintStringId = row.Hint;
}

void EntityInfoDeltaFieldsGroupView::Fill(const DeltaFieldGroupedData& group) {
    m_title->SetText(group.Name);
    // Sets the title's visibility anew with each Fill, so SetTitleEnabled has to be called after
    // it to last.
    m_title->Object().SetActive(!group.Name.empty());
    FillRow("Entity/StatRow", group.Fields, m_rows, Object().GetTransform(),
            [](const DeltaFieldNewData& field, ArmyEntityInfoScreenDeltaFieldView& row) {
                row.ConstructDeltaField(field);
            });
}

void EntityInfoStatsTabView::Fill(const std::vector<DeltaFieldGroupedData>& groups) {
    FillRow(
        "Entity/StatsGroup", groups, Groups, m_list->Content(),
        [](const DeltaFieldGroupedData& data, EntityInfoDeltaFieldsGroupView& group) { group.Fill(data); });
    // There may be as many groups as before, but with more or fewer rows.
    RecalculateLayoutsAround(m_list->Content().Object());
}

void EntityInfoDeltaFieldsGroupView::SetTitleEnabled(bool isEnabled) const {
    m_title->Object().SetActive(isEnabled);
}

void EntityInfoStatsWithInfoTabView::SetupPanel(bool isSingle) const {
    m_singleBackground->SetActive(isSingle);
    RectTransform& own = RectOf(*this);
    // Only the upper edge moves, and the other three values are written back as they were. The
    // offsets are stored as positive distances and negated here: 120 would become a y of -120.
    own.SetOffsets(own.OffsetMin(), {own.OffsetMax().x, isSingle ? -m_extendedOffset : -m_collapsedOffset});
}

void EntityInfoStatsWithInfoTabView::SetupDeltaFieldsGroupsTitles(bool isTitleEnabled,
                                                                  const std::vector<int>& groups) const {
    if (groups.size() > Groups.size()) return;
    for (const int group : groups) Groups.at(group)->SetTitleEnabled(isTitleEnabled);
}

void EntityInfoStatsWithInfoTabView::SetDescriptionText(std::string description) const {
    m_description->SetText(std::move(description));
}

void EntityInfoStatsWithInfoTabView::DataParts(DataFields& data) {
    // These names are the keys in the scene's data, so renaming one here needs the same change
    // there.
    data("ExtendedOffset", m_extendedOffset);
    data("CollapsedOffset", m_collapsedOffset);
}

}  // namespace zarn::entity
