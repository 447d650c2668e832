/*
 * Builds the row of mission cards and moves it. AddMission copies the template card, and
 * SetUpScroll then hands the finished row to the elastic scroll, whose events tell the layer what
 * is selected. A press on a card is only passed on; the layer decides to scroll there.
 */
#include "client/meta/academy/AcademyScreen.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/layout/ManualLayout.h"
#include "platform/motion/Tweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"

namespace zarn::academy {
namespace {

const TemplateClass<AcademyMissionView> kAcademyMissionView;
const TemplateClass<AcademyScreenView> kAcademyScreenView;

}  // namespace

void AcademyMissionView::DataParts(DataFields& data) {
    data("Flag", m_flag);
    data("RewardHint", m_rewardHint);
}

void AcademyMissionView::SetLook(FactionEnum faction, std::shared_ptr<const Sprite> icon) const {
    m_icon->Sprite = std::move(icon);
    m_flag.SetColorByFaction(faction);
    m_rewardHint.SetColorByFaction(faction);
}

std::vector<AcademyMissionView*> AcademyScreenView::MissionViews() const {
    std::vector<AcademyMissionView*> missions =
        m_scroll->Content().Object().GetComponentsInChildren<AcademyMissionView>(Inactive::Include);
    // The template is no mission, but the search brings it along when it lies in the row, even
    // hidden.
    std::erase(missions, m_missionTemplate.Get());
    return missions;
}

AcademyMissionView& AcademyScreenView::AddMission() {
    AcademyMissionView& card =
        *Live(SceneObject::Copy(m_missionTemplate->Object(), {.Parent = &m_scroll->Content()})
                  .GetComponent<AcademyMissionView>());
    // SetUpScroll hides the template, so a copy made after that would start hidden.
    card.Show();
    card.MissionButton->OnSinglePressEvent.Add(this, [this, &card] { OnMissionButtonClicked.Raise(card); });
    return card;
}

void AcademyScreenView::SetUpScroll(bool hasLockedMissions) {
    m_missionTemplate->Hide();
    LockedMissions->SetActive(hasLockedMissions);
    // Copies are added at the end of the row, so this card has to be moved behind them each time.
    LockedMissions->GetTransform().SetAsLastSibling();
    // The order given here decides the index that comes with SelectElement: missions first, the
    // locked card last.
    UIElasticScroll::Elements elements;
    for (AcademyMissionView* mission : MissionViews()) elements.emplace_back(mission);
    if (hasLockedMissions) elements.emplace_back(&*LockedMissions);
    ElasticScroll().SetElements(std::move(elements));
    ElasticScroll().RecalculateLayout();
}

void AcademyScreenView::ScrollToMissionSmooth(const AcademyMissionView& mission) {
    Live(m_scroll->Object().GetComponent<UIMainFastScroller>())->ScrollTo(mission, [this](bool hasEnded) {
        // An unfinished scroll deselects; a finished one lets the elastic scroll settle on its
        // card.
        hasEnded ? ElasticScroll().OnForceScrollingStateChanged(true)
                 : ElasticScroll().DeselectElement.Raise();
    });
}

void AcademyScreenView::ScrollToCardInstantly(ElasticScrollElementView& card) {
    UICollectionScroller::ScrollTo(*m_scroll, RectOf(card), {.Axis = UICollectionScroller::Axis::Horizontal});
    ElasticScroll().SetElementSelectedDragValues(card);
    ElasticScroll().OnForceScrollingStateChanged(true);
}

void AcademyScreenView::SetStartButtonActive(bool isActive) {
    StartButton->SetInteractive(isActive);
    // A fade still running would work against the new one on the same canvas group.
    if (m_fade) m_fade->Kill();
    m_fade = FadeTo(CanvasGroupOf(*StartButton), isActive ? 1.0f : 0.0f, FADE_DURATION);
}

}  // namespace zarn::academy
