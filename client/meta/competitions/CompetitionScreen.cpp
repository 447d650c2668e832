#include "client/meta/competitions/CompetitionScreen.h"

#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::competitions {
namespace {

const TemplateClass<CompetitionScreenLockedStageView> kLockedStageView;
const TemplateClass<CompetitionScreenActiveStageView> kActiveStageView;
const TemplateClass<CompetitionScreenBattlePanelView> kBattlePanelView;
const TemplateClass<CompetitionScreenView> kScreenView;

}  // namespace

void CompetitionScreenActiveStageView::SetPosition(int position) const {
    SetLocalizedText(*m_ratingText, [position] {
        const std::string place = fmt::format("<br><size=70>{}</size>", position);
        std::string text = Localized(LocalizationStringIds::ARENA_WIN_PLACE, place);
        std::erase(text, ' ');
        return text;
    });
    const int index = std::clamp(position - 1, 0, static_cast<int>(m_ratingBackgroundColors.size()) - 1);
    m_ratingBackground->Color = m_ratingBackgroundColors.at(index);
    m_ratingFrame->Color = m_ratingFrameColors.at(index);
}

void CompetitionScreenActiveStageView::SetPanelsByStageState(ClientCompetitionStageState stageState) const {
    using enum ClientCompetitionStageState;
    m_activeStagePanel->SetActive(stageState == Active);
    m_otherStageText->Object().SetActive(stageState != Active);
    SetLocalizedText(*m_otherStageText, stageState == WaitingForFirstMatching
                                            ? LocalizationStringIds::TIME_UNTIL_BATTLE
                                            : LocalizationStringIds::STAGE_IS_OVER);
}

void CompetitionScreenActiveStageView::DataParts(DataFields& data) {
    data("PlaceGrounds", m_ratingBackgroundColors);
    data("PlaceFrames", m_ratingFrameColors);
}

void CompetitionScreenBattlePanelView::SetFaction(FactionEnum faction,
                                                  std::shared_ptr<const Sprite> icon) const {
    m_iconImage->Sprite = std::move(icon);
    for (const auto* part : {&m_headerBackground, &m_headerDecor, &m_headerText})
        part->SetColorByFaction(faction);
}

void CompetitionScreenBattlePanelView::SetMatchingState(CompetitionBattlePanelMatchingState state) const {
    using enum CompetitionBattlePanelMatchingState;
    GUIUtils::SetButtonInteractive(*ToBattleButton, state != MatchingDisabled);
    Timer->SetActive(state != MatchingDisabled);
    m_timerHint->SetActive(state != MatchingDisabled);
    ToBattleButton->Object().SetActive(state != InMatching);
    CancelButton->Object().SetActive(state == InMatching);
}

void CompetitionScreenBattlePanelView::DataParts(DataFields& data) {
    data("Ground", m_headerBackground);
    data("Edge", m_headerDecor);
    data("Name", m_headerText);
}

void CompetitionScreenView::DataParts(DataFields& data) { data("Decor", m_decor); }

void SetUpStageTabs(DynamicTabLayout& tabs, int stagesCount) {
    const std::vector<DynamicTab*> all = tabs.AllTabs();
    for (int i = 0; i < kMostStages; ++i) {
        SetLocalizedText(*Live(all.at(i)->Object().GetComponentInChildren<TextLabel>(Inactive::Include)),
                         LocalizationStringIds::STAGE_NAME, fmt::format("<size=42>{}</size>", i + 1));
        tabs.SetTabActive(all[i]->Id(), i < stagesCount, false);
    }
}

}  // namespace zarn::competitions
