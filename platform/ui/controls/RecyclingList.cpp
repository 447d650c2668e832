/*
 * Lays items out along one axis and keeps elements only for those that cross the viewport. Changes
 * to the items end in Measure, which computes where each item starts, resizes the content and
 * hands all elements back; ShowVisible then takes them out again for the items in sight, as it
 * also does on scrolling. Movements and snapping advance once a frame in OnLateUpdate and act
 * through the scroll position alone. Filling an element may change the list again, so ShowVisible
 * can be entered while it is running.
 */
#include "platform/ui/controls/RecyclingList.h"

#include <algorithm>
#include <cmath>

#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

constexpr float kSnapVelocity = 200;  // units a second; slower lists are drawn to an item
constexpr Seconds kSnapDuration{0.25};

}  // namespace

void ViewsHolder::Init(const SceneObject& itemTemplate, RectTransform& content, int itemIndex) {
    m_root = &SceneObject::Copy(itemTemplate, {.Parent = &content});
    ItemIndex = itemIndex;
    m_root->SetActive(true);
    CollectViews();
}

// CollectViews runs while the element is still empty; the caller adds its children afterwards.
void ViewsHolder::InitEmpty(const char* name, RectTransform& content, int itemIndex) {
    m_root = &SceneObject::Create(name, &content);
    ItemIndex = itemIndex;
    CollectViews();
}

void RecyclingList::Initialize() {
    if (m_isInitialized) return;
    m_scroll = Object().GetComponent<ScrollView>();
    if (!m_scroll) throw InvalidOperationException("A recycling list needs a scroll view on its object");
    // Set before Measure, which does nothing on a list that is not initialized.
    m_isInitialized = true;
    m_scroll->ValueChanged.Add(this, &RecyclingList::OnScrolled);
    m_scroll->DragBegan.Add(this, &RecyclingList::OnBeginDrag);
    m_scroll->DragEnded.Add(this, &RecyclingList::OnEndDrag);
    Measure(false);
}

void RecyclingList::OnDestroyed() {
    if (!m_scroll) return;
    m_scroll->ValueChanged.Remove(this, &RecyclingList::OnScrolled);
    m_scroll->DragBegan.Remove(this, &RecyclingList::OnBeginDrag);
    m_scroll->DragEnded.Remove(this, &RecyclingList::OnEndDrag);
}

void RecyclingList::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_itemTemplate);
    // With the flag still set, Initialize would return at once and the copy would never attach to
    // a scroll view of its own.
    m_isInitialized = false;
    m_scroll.Reset();
}

double RecyclingList::ViewportSize() const { return m_scroll->Viewport().Size()[Axis()]; }

// Read when items are added or reset; a later change of ItemSize leaves the sizes of existing
// items alone.
double RecyclingList::DefaultSize() const {
    if (ItemSize > 0) return ItemSize;
    return m_itemTemplate ? RectOf(*m_itemTemplate).Size()[Axis()] : 100;
}

void RecyclingList::OnItemsInserted(int index, int count, bool freezeEndEdge, bool keepVelocity) {
    m_sizes.insert(m_sizes.begin() + index, count, DefaultSize());
    if (!keepVelocity) StopMovement();
    Measure(freezeEndEdge);
}

void RecyclingList::OnItemsRemoved(int index, int count, bool freezeEndEdge, bool keepVelocity) {
    m_sizes.erase(m_sizes.begin() + index, m_sizes.begin() + index + count);
    if (!keepVelocity) StopMovement();
    Measure(freezeEndEdge);
}

void RecyclingList::OnItemsReset(int count, bool keepVelocity) {
    m_sizes.assign(count, DefaultSize());
    if (!keepVelocity) StopMovement();
    Measure(false);
}

void RecyclingList::OnItemsChanged() { Measure(false); }

// With a padding of 10 at both ends, a spacing of 5 and sizes of 100 and 50, the starts are 10 and
// 115 and the content is 175 long: no spacing follows the last item.
void RecyclingList::Measure(bool freezeEndEdge) {
    if (!m_isInitialized) return;
    CollectItemsSizes(m_sizes);
    // Both are read before the content is resized, since the frozen end edge is worked out from
    // the old state.
    const double before = m_contentSize, scrolled = ScrolledBy();
    double place = Axis() == 0 ? Padding.Left : Padding.Top;
    m_starts.resize(m_sizes.size());
    for (std::size_t i = 0; i < m_sizes.size(); ++i) {
        m_starts[i] = place;
        place += m_sizes[i] + (i + 1 < m_sizes.size() ? Spacing : 0);
    }
    m_contentSize = place + (Axis() == 0 ? Padding.Right : Padding.Bottom);

    RectTransform& content = m_scroll->Content();
    Vector2 size = content.Size();
    size[Axis()] = static_cast<float>(m_contentSize);
    content.SetSize(size);
    // Items that stay in sight lose their elements too, so that each is placed and filled anew.
    // This comes before the scrolling, whose handler may already show items.
    ReleaseAll();
    // If the content grows from 1000 to 1200 at a position of 300, freezing the end moves it to
    // 500, which keeps the distance to the end.
    SetScrolledBy(Reachable(freezeEndEdge ? scrolled + m_contentSize - before : scrolled));
    ShowVisible();
}

void RecyclingList::ChangeItemSize(int index, float size) {
    // This also ends the recursion when UpdateViewsHolder sets the size of its own item: the
    // refill comes here again with the same size.
    if (SizeOf(index) == size) return;
    m_sizes.at(index) = size;
    Measure(false);
}

double RecyclingList::Reachable(double scrolled) const {
    // The inner maximum keeps the upper bound from falling below 0 when the content is shorter
    // than the viewport; such a list stays at 0.
    return std::clamp(scrolled, 0.0, std::max(m_contentSize - ViewportSize(), 0.0));
}

void RecyclingList::SetScrolledBy(double scrolled) {
    Vector2 both = m_scroll->Scrolled();
    both[Axis()] = static_cast<float>(scrolled);
    m_scroll->SetScrolled(both);
}

void RecyclingList::OnScrolled(Vector2 normalizedPosition) {
    ShowVisible();
    OnScrollPositionChanged(normalizedPosition[Axis()]);
}

// The holders keep their item index, which marks that OnBeforeRecycle is still due for them.
void RecyclingList::ReleaseAll() {
    // Later elements are taken first: each is likely to get its own item again.
    std::move(m_visible.rbegin(), m_visible.rend(), std::back_inserter(m_free));
    m_visible.clear();
}

std::shared_ptr<ViewsHolder> RecyclingList::TakeHolder(int index) {
    std::erase_if(m_free, [](const auto& holder) { return holder->IsDestroyed(); });
    for (std::size_t i = m_free.size(); i-- > 0;) {
        if (!IsRecyclable(*m_free[i], index)) continue;
        std::shared_ptr<ViewsHolder> holder = std::move(m_free[i]);
        m_free.erase(m_free.begin() + static_cast<std::ptrdiff_t>(i));
        // Called while the holder still has its old index.
        if (holder->ItemIndex >= 0) OnBeforeRecycle(*holder, index);
        holder->ItemIndex = index;
        holder->Root().SetActive(true);
        return holder;
    }
    std::shared_ptr<ViewsHolder> holder = CreateViewsHolder(index);
    holder->ItemIndex = index;
    return holder;
}

void RecyclingList::ShowVisible() {
    const int pass = ++m_passes;
    m_shownLength = ViewportSize();
    const double from = ScrolledBy(), to = from + m_shownLength;
    // The last item that starts at or before the edge, or the first item if the edge lies in the
    // padding. With sizes of 100, no spacing, a viewport of 250 and a position of 150, first
    // becomes 1 and last 4, so items 1 to 3 are shown.
    int first = static_cast<int>(std::ranges::upper_bound(m_starts, from) - m_starts.begin()) - 1;
    first = std::max(first, 0);
    // The edge lies in the spacing behind that item, or exactly at its end.
    if (first < ItemCount() && m_starts[first] + m_sizes[first] <= from) ++first;
    int last = first;
    while (last < ItemCount() && m_starts[last] < to) ++last;

    // The elements of items that stay are kept; the others are used again or put aside.
    m_before.swap(m_visible);
    m_visible.clear();
    for (auto& holder : m_before) {
        const bool stays = holder->ItemIndex >= first && holder->ItemIndex < last && !holder->IsDestroyed();
        (stays ? m_visible : m_free).push_back(std::move(holder));
    }
    m_before.clear();
    std::size_t place = 0;
    for (int index = first; index < last; ++index, ++place) {
        // The kept holders are in ascending order, so a mismatch at this place means a gap. If 3
        // and 4 stay and 2 to 5 are wanted, 2 goes in front and 5 at the end.
        if (place < m_visible.size() && m_visible[place]->ItemIndex == index) continue;
        std::shared_ptr<ViewsHolder> holder = TakeHolder(index);
        Place(*holder);
        // Inserted before it is filled, so that HolderIfVisible and a nested pass already find it.
        m_visible.insert(m_visible.begin() + static_cast<std::ptrdiff_t>(place), holder);
        UpdateViewsHolder(*holder);
        if (pass != m_passes) return;  // that changed the items, and what is in sight now is shown already
    }
    // Hiding comes last, so an element that goes straight to another item is never switched off in
    // between.
    for (const auto& holder : m_free) {
        if (holder->ItemIndex < 0 || holder->IsDestroyed()) continue;
        OnBeforeRecycle(*holder, -1);
        holder->ItemIndex = -1;
        holder->Root().SetActive(false);
    }
}

void RecyclingList::Place(ViewsHolder& holder) {
    const auto start = static_cast<float>(m_starts[holder.ItemIndex]);
    const auto size = static_cast<float>(m_sizes[holder.ItemIndex]);
    RectTransform& rect = RectOf(holder.Root());
    if (Axis() == 0) {
        rect.SetAnchors({0, 0}, {0, 1});
        rect.SetOffsets({start, Padding.Bottom}, {start + size, -Padding.Top});
    } else {
        rect.SetAnchors({0, 1}, {1, 1});
        // Y points up from the top edge: an item that starts at 115 and is 50 long reaches from
        // -165 to -115.
        rect.SetOffsets({Padding.Left, -start - size}, {-Padding.Right, -start});
    }
}

// An item out of sight needs nothing, as it is filled when it comes into sight.
void RecyclingList::Refresh(int index) {
    if (ViewsHolder* holder = HolderIfVisible(index)) UpdateViewsHolder(*holder);
}

double RecyclingList::TargetOf(int index, float placeInViewport, float placeInItem) const {
    // An item at 400 with a size of 100 in a viewport of 300, both places 0.5, gives 400 + 50 -
    // 150 = 300. Near the ends of the content the limit wins, and the item stands off the wanted
    // point.
    return Reachable(m_starts[index] + m_sizes[index] * placeInItem - ViewportSize() * placeInViewport);
}

void RecyclingList::ScrollTo(int index, float placeInViewport, float placeInItem) {
    if (index < 0 || index >= ItemCount()) throw ArgumentOutOfRangeException("The list has no such item");
    StopMovement();
    SetScrolledBy(TargetOf(index, placeInViewport, placeInItem));
}

bool RecyclingList::SmoothScrollTo(int index, Seconds duration, float placeInViewport, float placeInItem,
                                   bool replaces) {
    if (index < 0 || index >= ItemCount()) throw ArgumentOutOfRangeException("The list has no such item");
    if (m_movement && !replaces) return false;
    m_scroll->StopMovement();
    // Only recorded here; OnLateUpdate takes the first step, even for a duration of 0.
    m_movement = Movement{index, placeInViewport, placeInItem, ScrolledBy(), duration};
    return true;
}

void RecyclingList::StopMovement() {
    m_movement.reset();
    if (m_scroll) m_scroll->StopMovement();
}

int RecyclingList::MiddleItem() const {
    const double middle = ScrolledBy() + ViewportSize() / 2;
    const auto next = std::ranges::upper_bound(m_starts, middle) - m_starts.begin();
    const int at = std::max(static_cast<int>(next) - 1, 0);
    // Must precede the lines below, which read m_starts.
    if (ItemCount() == 0) return -1;
    // Inside an item the right side is negative, so that item wins. Between items ending at 100
    // and starting at 120, a middle of 115 is 5 from the next and 15 from the former, so the next
    // wins.
    const bool nextIsNearer =
        at + 1 < ItemCount() && m_starts[at + 1] - middle < middle - m_starts[at] - m_sizes[at];
    return nextIsNearer ? at + 1 : at;
}

void RecyclingList::OnLateUpdate() {
    if (!m_scroll) return;
    // A resized viewport may uncover items without any scrolling.
    if (ViewportSize() != m_shownLength) ShowVisible();
    if (m_scroll->IsDragging()) m_movement.reset();
    if (m_movement) StepMovement();
    if (m_isSnapping && !m_movement) StepSnapping();
}

void RecyclingList::StepMovement() {
    Movement& movement = *m_movement;
    if (movement.Index >= ItemCount()) return m_movement.reset();
    movement.Passed += FrameLoop::Current().Delta(FrameClock::Unscaled);
    const double passed =
        movement.Duration <= Seconds(0) ? 1 : std::min(movement.Passed / movement.Duration, 1.0);
    // Fast at first, then slowing down: after half the time three quarters of the way are done.
    const double eased = 1 - (1 - passed) * (1 - passed);
    // Computed anew at each step, so the movement still arrives if sizes change on the way.
    const double target = TargetOf(movement.Index, movement.PlaceInViewport, movement.PlaceInItem);
    const double scrolled = std::lerp(movement.From, target, eased);
    if (passed >= 1) m_movement.reset();  // before any handler of the scroll view may begin another
    SetScrolledBy(scrolled);
}

void RecyclingList::StepSnapping() {
    if (ItemCount() == 0 || glm::length(m_scroll->Velocity()) > kSnapVelocity) return;
    const int middle = MiddleItem();
    // The target is limited to the reachable range, so an item at an end counts as arrived without
    // standing in the middle. After the movement this check runs again and then ends the snapping.
    if (std::abs(TargetOf(middle, 0.5f, 0.5f) - ScrolledBy()) > 0.5) {
        SmoothScrollTo(middle, kSnapDuration, 0.5f, 0.5f);
        return;
    }
    m_scroll->StopMovement();
    EndSnapping();
}

void RecyclingList::EndSnapping() {
    // Cleared first, so handlers find the snapping over.
    m_isSnapping = false;
    SnappingEnded.RaiseGuarded("A handler of a list failed");
}

void RecyclingList::OnBeginDrag() {
    // The event is raised only if a movement was under way; a list that was still rolling out
    // drops its snapping silently.
    if (m_isSnapping && m_movement) EndSnapping();
    m_isSnapping = false;
}

}  // namespace zarn
