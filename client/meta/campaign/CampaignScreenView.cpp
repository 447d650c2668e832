/*
 * Shows one chapter's map at a time and moves it together with the panels around it. Both public
 * animations go through PlayAsync, which ends whatever is still running, blocks input and returns
 * true only if no later animation has taken over. ShowChapter has to come before anything that
 * asks for the current chapter's markers.
 */
#include "client/meta/campaign/CampaignScreenView.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/Canvas.h"

namespace zarn::campaign {
namespace {
const TemplateClass<CampaignScreenView> kCampaignScreenView;
}

void CampaignScreenView::DataParts(DataFields& data) {
    data("MoveAnimationStartScale", m_moveAnimationStartScale);
    data("MoveAnimationEndScale", m_moveAnimationEndScale);
    data("MoveMultiplier", m_moveMultiplier);
    data("MoveAnimationDuration", m_moveAnimationDuration);
    data("MoveAnimationEase", m_moveAnimationEase);
}

std::vector<CampaignChapterView*> CampaignScreenView::ChapterViewsOf(FactionEnum faction) const {
    return PartsNamed<CampaignChapterView>(*this, LightOrDark<const char*>{"Light", "Dark"}.Of(faction));
}

void CampaignScreenView::ShowChapter(FactionEnum faction, int chapterIndex) {
    const std::vector<CampaignChapterView*> chapters = ChapterViewsOf(faction);
    m_faction = faction;
    // An index past the end takes the last map: 5 becomes 2 when there are three.
    m_chapterIndex = std::clamp(chapterIndex, 0, static_cast<int>(chapters.size()) - 1);
    // Inactive chapters of both factions are visited too, or a hidden map could not be switched on
    // again.
    for (auto* chapter : Object().GetComponentsInChildren<CampaignChapterView>(Inactive::Include))
        chapter->SetActive(chapter == chapters[m_chapterIndex]);
}

Task<bool> CampaignScreenView::PlayShowAnimationAsync(const CampaignMissionView* mission) {
    MissionInfoPanelView->SetActive(mission != nullptr);
    ChaptersSwitcherPanelView->Show();
    // Puts the map at the mission at once, so the animation below starts from there. A marker at
    // (100, 40) with the default multiplier of -0.5 places the map at (-50, -20).
    if (mission) MoveMapTo(PlaceOf(*mission))->Complete();
    return PlayAsync(*m_show, MapPlace{Vector3(0), m_moveAnimationEndScale});
}

Task<bool> CampaignScreenView::PlayHideAnimationAsync(const CampaignMissionView* mission) {
    const std::shared_ptr<CampaignScreenView> self = Shared(*this);
    if (!co_await PlayAsync(*m_hide, mission ? std::optional(PlaceOf(*mission)) : std::nullopt))
        co_return false;
    MissionInfoPanelView->Hide();
    ChaptersSwitcherPanelView->Hide();
    co_return true;
}

Task<bool> CampaignScreenView::PlayAsync(HVTweener& panels, std::optional<MapPlace> mapPlace) {
    const std::shared_ptr<CampaignScreenView> self = Shared(*this);
    // If a second animation raises the count from 1 to 2 while the first waits, the first finds 2
    // instead of its own 1, returns false and leaves input blocked for the second to release.
    const int animation = ++m_animations;
    m_show->Cancel();
    m_hide->Cancel();
    if (m_move) m_move->Complete();
    CanvasGroupOf(*this).BlocksHits = false;

    std::vector<Task<>> ends{panels.PlayAsync()};
    if (mapPlace) {
        m_move = MoveMapTo(*mapPlace);
        ends.push_back(m_move->Ended());
    }
    co_await WhenAll(std::move(ends));
    if (IsDestroyed() || animation != m_animations) co_return false;
    CanvasGroupOf(*this).BlocksHits = true;
    co_return true;
}

Ref<Tween> CampaignScreenView::MoveMapTo(MapPlace place) const {
    const TweenSettings settings{.Ease = m_moveAnimationEase};
    const Ref<Sequence> move = NewSequence({.Owner = &Object()});
    move->Join(MoveLocalTo(*m_map, place.Position, m_moveAnimationDuration, settings))
        .Join(ScaleTo(*m_map, Vector3(place.Scale), m_moveAnimationDuration, settings));
    return move;
}

}  // namespace zarn::campaign
