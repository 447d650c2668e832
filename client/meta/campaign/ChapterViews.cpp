/*
 * Draws a chapter's map: flags with their stars, and the roads between them. Creating the chapter
 * lays the roads once, from the positions of the flags. After that SetLook gives a marker its
 * state, ShowAsync brings it in after a delay, and Select and Deselect play only when the state
 * really changes. A marker's four tweeners share one Play, so that starting one cancels the rest.
 */
#include "client/meta/campaign/ChapterViews.h"

#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"

namespace zarn::campaign {
namespace {

const TemplateClass<CampaignStarsGroupView> kCampaignStarsGroupView;
const TemplateClass<CampaignMissionView> kCampaignMissionView;
const TemplateClass<CampaignChapterView> kCampaignChapterView;

/// The looks of a flag stand in pairs, for light and dark.
enum Flag { kRegular = 0, kSurvival = 2, kLocked = 4 };

Flag FlagOf(SinglePlayerMissionTypeEnum type) {
    using enum SinglePlayerMissionTypeEnum;
    switch (type) {
        case NONE:
        case REGULAR:
        case TUTORIAL:
            return kRegular;
        case SURVIVAL:
            return kSurvival;
        default:
            // A type added to the enum has to be given a flag above, or showing an open mission of
            // that type throws.
            throw ArgumentOutOfRangeException(fmt::format("type: {}", type));
    }
}

}  // namespace

void CampaignStarsGroupView::StarPlace::DataParts(DataFields& data) {
    data("Y", Y);
    data("Scale", Scale);
}

void CampaignStarsGroupView::DataParts(DataFields& data) {
    data("WithScores", m_withScores);
    data("WithoutScores", m_withoutScores);
}

void CampaignStarsGroupView::OnCreated() {
    // Each handler captures its own copy of the index, so the three stars raise 0, 1 and 2.
    for (int index = 0; UIButton * star : PartsNamed<UIButton>(*this, "Star"))
        star->OnSinglePressEvent.Add(this, [this, index = index++] { StarButtonPressed.Raise(index); });
}

void CampaignStarsGroupView::SetNumberOfGoldenStars(int count) const {
    // A count of 2 gives gold, gold, gray. Zero or less turns all gray, and 3 or more turns all
    // gold.
    for (int index = 0; StarView * star : PartsNamed<StarView>(*this, "Star"))
        star->SetType(index++ < count ? StarType::Gold : StarType::Gray);
}

void CampaignStarsGroupView::SetScore(int index, int value) const {
    PartsNamed<FormattableText>(*this, "Score").at(index)->SetObjects(value);
}

void CampaignStarsGroupView::SetActiveScores(bool isActive) const {
    for (SceneObject* score : PartsNamed<SceneObject>(*this, "Score")) score->SetActive(isActive);
    const StarPlace& place = isActive ? m_withScores : m_withoutScores;
    for (RectTransform* star : PartsNamed<RectTransform>(*this, "Star")) {
        // Only the height changes; each star keeps its own x.
        star->SetAnchoredPosition({star->AnchoredPosition().x, place.Y});
        star->SetLocalScale(Vector3(place.Scale));
    }
}

void CampaignMissionView::DataParts(DataFields& data) { data("HeaderColors", m_headerColors); }

void CampaignMissionView::SetLook(FactionEnum faction, SinglePlayerMissionTypeEnum type, bool isLocked) {
    m_isLocked = isLocked;
    Header->SetColors(m_headerColors.Of(faction));
    // Adds 1 for dark to the start of the pair: locked and dark is 4 + 1 = 5, survival and light
    // is 2 + 0 = 2. Locked wins over the type.
    m_flag->UpdateIndex((isLocked ? kLocked : FlagOf(type)) + (faction == FactionEnum::DARK ? 1 : 0));
    StarsGroup->SetActive(!isLocked);
}

Task<> CampaignMissionView::ShowAsync(int place, bool isSelected) {
    m_isSelected = isSelected;
    co_await Delay(kDelayBetweenMarkers * place, m_coming.BeginAnew());
    Show();
    // The field is read again here, not the parameter, because Select or Deselect may have changed
    // it during the delay. The last sibling is drawn on top of its neighbors.
    if (m_isSelected) GetTransform().SetAsLastSibling();
    Play(m_isSelected ? *m_showSelected : *m_show);
}

void CampaignMissionView::Hide() {
    // Ends the delay first, or a marker still waiting would show itself after being hidden.
    m_coming.End();
    UIElement::Hide();
}

void CampaignMissionView::Select() {
    // A locked marker returns before the exchange, so its flag stays untouched; one already
    // selected does not play again.
    if (m_isLocked || std::exchange(m_isSelected, true)) return;
    GetTransform().SetAsLastSibling();
    Play(*m_select);
}

void CampaignMissionView::Deselect() {
    if (std::exchange(m_isSelected, false)) Play(*m_deselect);
}

void CampaignMissionView::Play(HVTweener& tweener) const {
    for (const auto* other : {&m_show, &m_showSelected, &m_select, &m_deselect}) (**other).Cancel();
    TaskUtils::HVForgetWithCancelling(tweener.PlayAsync());
}

std::vector<CampaignMissionView*> CampaignChapterView::MissionViews() const {
    std::vector<CampaignMissionView*> missions = PartsNamed<CampaignMissionView>(*this, "Mission");
    // Selecting a marker changes its place among its siblings, so only the names still tell the
    // order. They compare as text, which fits numbers with equally many digits.
    std::ranges::sort(missions, {},
                      [](const CampaignMissionView* mission) { return mission->Object().Name; });
    return missions;
}

void CampaignChapterView::DataParts(DataFields& data) {
    data("FirstRoadFrom", m_firstRoadFrom);
    data("RoomForFlag", m_roomForFlag);
}

void CampaignChapterView::OnCreated() {
    const auto flags = MissionViews();
    const auto roads = RoadViews();
    Vector2 from = m_firstRoadFrom;
    for (std::size_t i = 0; i < std::min(flags.size(), roads.size()); ++i) {
        const Vector2 to = RectOf(*flags[i]).AnchoredPosition(), way = to - from;
        RectTransform& road = RectOf(*roads[i]);
        road.SetAnchoredPosition((from + to) / 2.0f);
        // Leaves room for a flag at both ends. From (0, 0) to (30, 40) the way is 50 long; with
        // room 10 the road is 30 long, centered at (15, 20) and turned by about 53 degrees.
        road.SetSizeDelta({glm::length(way) - 2 * m_roomForFlag, road.SizeDelta().y});
        road.SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
        from = to;
    }
}

}  // namespace zarn::campaign
