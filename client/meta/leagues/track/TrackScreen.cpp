/*
 * Draws the track as a recycling list of steps, with a title, a points indicator and a highlight
 * floating above it. VprStepsListAdapter holds the items, their thresholds and two point values,
 * the last seen and the active one, from which the visible steps get their bars. Whenever it
 * scrolls, is dragged or gets new points or names, it raises Changed, and VprScreenView then
 * places everything that floats anew from the visible steps. SetItems has to come before points
 * are shown or scrolled to.
 */
#include "client/meta/leagues/track/TrackScreen.h"

#include "client/gui/layers/ViewLoader.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::leagues {
namespace {

const TemplateClass<VprStepsListAdapter> kVprStepsListAdapter;
const TemplateClass<VprScreenView> kVprScreenView;

constexpr Seconds kScrollTime{0.4}, kHighlightTime{0.2};
constexpr float kMiddle = 0.5f;
constexpr float kReachOfBanner = 74;  // from its middle, with a gap

// The adapter casts its holders to this type unchecked, so CreateViewsHolder must not make another
// kind.
struct StepHolder final : ViewsHolder {
    VprStepView* View = nullptr;

    void CollectViews() override { View = Root().GetComponent<VprStepView>(); }
};

}  // namespace

// The list

void VprStepsListAdapter::OnCreated() {
    RecyclingList::OnCreated();
    m_steps = ItemStore<VprStepsListItemModel>(*this);
    SnapsToMiddle = true;
    // A drag counts as over when the list has snapped to a step, not when the finger lifts, so no
    // step grows while the list still glides.
    SnappingEnded.Add(this, [this] {
        m_isDragged = false;
        UpdateScales(false);
    });
}

// Resetting m_centered makes the scroll below happen even if the index equals that of the previous
// list. The padding is what the second step needs to be centred: with a viewport of 1000 and steps
// of 200 it is (1000 - 200) / 2 - 200 = 200, so that step spans 400 to 600. In a narrow viewport
// the result would be negative and becomes 0.
void VprStepsListAdapter::SetItems(std::vector<VprStepsListItemModel> steps, float points) {
    m_lastSeen = m_active = points;
    m_isDragged = false;
    m_centered = -1;
    m_thresholds.clear();
    // Must be done before the items are moved away below, and before views are filled, as their
    // bars are worked out from the thresholds.
    for (const VprStepsListItemModel& step : steps) m_thresholds.push_back(step.VprAmount);
    // The second step is the first that can stand in the middle.
    Padding.Left = Padding.Right =
        std::max(0.f, (static_cast<float>(ViewportSize()) - ItemSize) / 2 - ItemSize);
    m_steps.ResetItems(std::move(steps));
    ScrollToVprStep(static_cast<int>(points), /*isImmediate=*/true);
    UpdateScales(true);
}

// The name goes into the model as well as the view, because a step that scrolls in later takes it
// from the model.
void VprStepsListAdapter::UpdateModelsDivisionNames(const std::function<std::string(const Text&)>& localize) {
    for (int i = 0; i < m_steps.Count(); ++i) {
        m_steps[i].LocalizedDivisionName = localize(m_steps[i].DivisionNameId);
        if (const VprStepView* view = ViewOf(i)) view->SetDivisionName(m_steps[i].LocalizedDivisionName);
    }
    Changed.Raise();
}

void VprStepsListAdapter::SetVprPoints(float lastSeen, float active) {
    m_lastSeen = lastSeen;
    m_active = active;
    for (const auto& holder : VisibleHolders()) {
        VprStepView& view = *static_cast<StepHolder&>(*holder).View;
        // ShowProgress tells whether the step has something to celebrate. The animations run side
        // by side, and nothing here waits for them.
        if (ShowProgress(view, holder->ItemIndex)) TaskUtils::HVForget(Celebrate(view), Shared(*this));
    }
    Changed.Raise();
}

Task<> VprStepsListAdapter::Celebrate(VprStepView& view) {
    ++m_celebrations;
    // Runs when the coroutine ends in whatever way, so a broken off animation cannot leave
    // IsCelebrating true. It is a count because several steps may celebrate at once.
    const Subscription done([this] { --m_celebrations; });
    co_await view.PlayStepReachedAnimationAsync();
}

// Centres the step after the last opened one, or the last step if there is none after it. If index
// 1 is the last opened, index 2 goes to the middle; in a list of three it stays there when index 2
// opens too.
void VprStepsListAdapter::ScrollToVprStep(int points, bool isImmediate) {
    if (m_steps.Count() == 0) return;
    const int index =
        std::min(VprUtils::GetLastOpenedVprStepIndex(m_thresholds, points) + 1, m_steps.Count() - 1);
    // A climb calls this with every change of the points, and without this check the smooth scroll
    // would start over each time.
    if (std::exchange(m_centered, index) == index) return;
    if (isImmediate) {
        ScrollTo(index, kMiddle, kMiddle);
    } else {
        SmoothScrollTo(index, kScrollTime, kMiddle, kMiddle, /*replaces=*/true);
    }
}

VprStepView* VprStepsListAdapter::ViewOf(int index) const {
    const auto* const holder = HolderIfVisible<StepHolder>(index);
    return holder ? holder->View : nullptr;
}

float VprStepsListAdapter::FillOf(int index) const {
    return VprUtils::CalculateVprSliderFill(VprUtils::GetSelfAndSiblingVprAmount(m_thresholds, index),
                                            m_active);
}

std::shared_ptr<ViewsHolder> VprStepsListAdapter::CreateViewsHolder(int index) {
    const auto holder = std::make_shared<StepHolder>();
    holder->Init(ViewTemplate("Leagues/Step"), Scroll().Content(), index);
    return holder;
}

// A holder is reused for other items, so everything that depends on the index is set again, and
// the scale jumps instead of animating from that of the previous item. The result of ShowProgress
// is dropped: a step that scrolls into view does not celebrate.
void VprStepsListAdapter::UpdateViewsHolder(ViewsHolder& holder) {
    VprStepView& view = *static_cast<StepHolder&>(holder).View;
    view.SetStep(m_steps[holder.ItemIndex]);
    ShowProgress(view, holder.ItemIndex);
    view.SetContainerScale(!m_isDragged && holder.ItemIndex == MiddleItem(), /*isImmediate=*/true);
}

bool VprStepsListAdapter::ShowProgress(VprStepView& view, int index) const {
    return view.SetProgress(VprUtils::GetSelfAndSiblingVprAmount(m_thresholds, index),
                            {.LastSeen = m_lastSeen,
                             .Active = m_active,
                             .IsFirst = index == 0,
                             .IsLast = index == m_steps.Count() - 1});
}

void VprStepsListAdapter::OnBeginDrag() {
    RecyclingList::OnBeginDrag();
    m_isDragged = true;
    // Forgets the centred step, so that the next ScrollToVprStep brings the track back even to the
    // same index.
    m_centered = -1;
    UpdateScales(false);
}

void VprStepsListAdapter::UpdateScales(bool isImmediate) {
    // No item has the index -1, so all visible steps shrink during a drag.
    const int middle = m_isDragged ? -1 : MiddleItem();
    for (const auto& holder : VisibleHolders())
        static_cast<StepHolder&>(*holder).View->SetContainerScale(holder->ItemIndex == middle, isImmediate);
    Changed.Raise();
}

void VprStepsListAdapter::DataParts(DataFields& data) { data("StepWidth", ItemSize); }

// The screen

void VprScreenView::UpdateView(FactionEnum faction) const {
    m_highlightColor.SetColorByFaction(faction);
    m_indicatorColor.SetColorByFaction(faction);
}

void VprScreenView::OnTrackChanged() {
    ShowTitle();
    ShowPoints();
    const bool isHighlighted = !Adapter->IsDragged();
    // Changed comes with every scroll movement, so the fade starts only when the state flips. The
    // fade still running is stopped first, or two would pull at the same alpha.
    if (std::exchange(m_isHighlighted, isHighlighted) == isHighlighted) return;
    Tweens::Current().KillAll(TargetOf(*m_vprHighlight));
    FadeTo(*m_vprHighlight, isHighlighted ? 1 : 0, kHighlightTime);
}

/// A division's name stands where its first step does. The title has the name of the division before that, up
/// to the banner there.
void VprScreenView::ShowTitle() const {
    const auto& steps = Adapter->Items();
    const auto& visible = Adapter->VisibleHolders();
    float end = RectOf(*Adapter).Size().x;
    std::string title = visible.empty() ? "" : steps[visible.front()->ItemIndex].LocalizedDivisionName;
    // Goes from right to left, so the leftmost banner still in view has the last word. With
    // banners at 800 and 300, the end becomes 726 and then 226, and the title names the division
    // before the banner at 300.
    for (auto holder = visible.rbegin(); holder != visible.rend(); ++holder) {
        const int index = (*holder)->ItemIndex;
        if (!steps[index].IsDivisionStep) continue;
        const auto middle =
            static_cast<float>(Adapter->ItemInsetFromStart(index)) + Adapter->SizeOf(index) / 2;
        // Once the middle of a banner passes the left edge it hides, and the floating title takes
        // over its name.
        Adapter->ViewOf(index)->SetDivisionTitleVisibility(middle > 0);
        if (middle <= 0) continue;
        end = middle - kReachOfBanner;
        title = index == 0 ? "" : steps[index - 1].LocalizedDivisionName;
    }
    m_titleText->SetText(title);
    // A banner at 50 gives an end of -24, which becomes a width of 0.
    m_titleMask->SetSize({std::max(0.f, end), m_titleMask->Size().y});
}

/// The points stand at the end of the active bar.
void VprScreenView::ShowPoints() const {
    const std::vector<std::shared_ptr<ViewsHolder>>& visible = Adapter->VisibleHolders();
    const auto fillOf = [this](const auto& holder) { return Adapter->FillOf(holder->ItemIndex); };
    // For fills of 1, 1, 0.4 and 0 this finds the third step. For 1, 1, 0 and 0 it finds the third
    // too, and the line below goes back to the second.
    auto end = std::ranges::find_if(visible, [&](const auto& holder) { return fillOf(holder) < 1; });
    // Half way between two steps the first one's bar is full, and the second one's empty.
    if (end != visible.end() && end != visible.begin() && fillOf(*end) == 0) --end;
    // Fails when all visible bars are full, as the points then lie further right, and when the
    // first visible one is empty, as they lie further left.
    const bool isInView = end != visible.end() && fillOf(*end) > 0;
    m_vprPointsIndicator->Object().SetActive(isInView);
    if (!isInView) return;
    const int index = (*end)->ItemIndex;
    const auto start = static_cast<float>(Adapter->ItemInsetFromStart(index));
    // A step that starts at 400, is 200 wide and filled to 0.4 puts the indicator at 480.
    m_vprPointsIndicator->SetAnchoredPosition({start + Adapter->FillOf(index) * Adapter->SizeOf(index),
                                               m_vprPointsIndicator->AnchoredPosition().y});
    m_indicatorText->SetText(std::to_string(static_cast<int>(Adapter->ActivePoints())));
}

void VprScreenView::DataParts(DataFields& data) {
    data("Highlight", m_highlightColor);
    data("Points", m_indicatorColor);
}

}  // namespace zarn::leagues
