#include "client/meta/talents/TalentPanelView.h"

#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::talents {
namespace {
const TemplateClass<TalentPanelView> kTalentPanelView;
}

void TalentPanelView::ShowTalent(const TalentData& talent, const TalentVisualDataRaw& visual) const {
    m_iconImage->Sprite = visual.Sprite;
    m_titleText->SetText(Localized(talent.Type->Name));
    m_descriptionText->SetText(Localized(talent.Type->Description));
    m_levelText->SetText(Localized(visual.MeasureHint));
    SetColorOfParts(*this, "Rarity", m_rarityColors[talent.Type->Rarity]);
    if (m_perLevelText) m_perLevelText->SetText(visual.ValueText(talent.Type->VisualEffectValue));
}

void TalentPanelView::ShowEffect(int value, int perLevel, const TalentVisualDataRaw& visual) const {
    m_levelValueText->SetText(visual.ValueText(value));
    if (m_nextValueText) m_nextValueText->SetText(visual.ValueText(value + perLevel));
    RecalculateLayoutsAround(m_levelValueText->Object());
}

void TalentPanelView::ShowProgress(int level, int totalLevels) const {
    m_progress->MaxValue = static_cast<float>(std::max(1, totalLevels));
    m_progress->SetValue(static_cast<float>(level));
    m_progressText->SetText(Localized(LocalizationStringIds::TALENTS_EXPLORED_0_1, level, totalLevels));
}

void TalentPanelView::UpdateState(TalentState state) const {
    m_canvasGroup->Alpha = state == TalentState::Lock ? m_lockedAlpha : 1;
    m_doneBadge->SetActive(state == TalentState::Done);
    m_levelText->Gradient = m_levelValueText->Gradient =
        state == TalentState::Done
            ? std::optional(Shading{m_doneColors.Evaluate(0), m_doneColors.Evaluate(1)})
            : std::nullopt;
    if (m_perLevelText) m_perLevelText->Object().SetActive(state != TalentState::Done);
    if (m_nextValue) m_nextValue->SetActive(state != TalentState::Done);
    RecalculateLayoutsAround(m_levelValueText->Object());
}

void TalentPanelView::DataParts(DataFields& data) {
    data("Rarities", m_rarityColors);
    data("Done", m_doneColors);
    data("LockedAlpha", m_lockedAlpha);
}

}  // namespace zarn::talents
