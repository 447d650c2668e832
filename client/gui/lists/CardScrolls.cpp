/*
 * Moves rows of cards in answer to the events of their scroll view. In the elastic row a value
 * change finds the card nearest to the middle and styles it by its distance. The end of a drag
 * starts a routine that waits for the row to slow down, announces the nearest card and has the
 * UIMainFastScroller glide to it. The endless row shifts children from one end of the content to
 * the other when another one becomes the nearest. Both remember that card in m_nearest to notice
 * the change.
 */
#include "client/gui/lists/CardScrolls.h"

#include "client/gui/lists/ScrollFading.h"
#include "client/layout/LayoutGroups.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

using UICollectionScroller::Bound;
using ScrollAxis = UICollectionScroller::Axis;

const TemplateClass<UIElasticScroll> kUIElasticScroll;
const TemplateClass<UIEndlessScroll> kUIEndlessScroll;

constexpr Vector2 kMiddle{0.5f};
constexpr float kAtTheStart = 0.001f;
/// Room at both ends of an endless row, for quick drags.
constexpr int PADDINGS_HORIZONTAL = 1920, PADDINGS_VERTICAL = 1080;

template <class Elements>
auto* NearestTo(const ScrollView& scroll, const Elements& elements) {
    return UICollectionScroller::FindClosestElement(UIHelper::GetRectTransformCenter(scroll.Viewport()),
                                                    elements)
        .Get();
}

AbstractManualLayoutGroup& RowOf(const ScrollView& scroll) {
    return *Live(scroll.Content().Object().GetComponent<AbstractManualLayoutGroup>());
}

Vector2 WayToTheMiddle(const ScrollView& scroll, const Component& element) {
    return UICollectionScroller::GetOffset(scroll, RectOf(element), Bound::Center, Bound::Center);
}

}  // namespace

void UIElasticScroll::FrameLook::DataParts(DataFields& data) {
    data("Sprite", Sprite);
    data("Color", Color);
}

void UIElasticScroll::DataParts(DataFields& data) {
    data("ScaleMainRect", ScaleMainRect);
    data("DisableEffectsWhenScrolling", DisableEffectsWhenScrolling);
    data("ScrollVelocityThreshold", ScrollVelocityThreshold);
    data("AlternativeFrame", AlternativeFrame);
}

void UIElasticScroll::OnCreated() {
    Scroll().ValueChanged.Add(this, &UIElasticScroll::OnValueChanged);
    Scroll().DragBegan.Add(this, &UIElasticScroll::OnDragBegan);
    Scroll().DragEnded.Add(this, &UIElasticScroll::OnDragEnded);
    const auto frames = PartsNamed<Image>(*this, "SelectionFrame");
    // ShowFrames overwrites the sprite and colour of these images, so the look they came with is
    // kept to return to after the last card.
    if (!frames.empty()) m_standardFrame = {frames[0]->Sprite, frames[0]->Color};
}

void UIElasticScroll::OnDisabled() {
    m_deselects = m_isScrolling = false;
    // The nearest card is the one that still stands in its regular place. Starting from a
    // neighbour would carry that one's extra room into the whole row.
    if (m_nearest) SetElementDefaultDragValues(*m_nearest);  // the others stand aside for it
    for (const Live<ElasticScrollElementView>& element : m_elements) {
        if (element) SetElementDefaultDragValues(*element);
    }
}

void UIElasticScroll::SetElements(Elements elements) {
    m_elements = std::move(elements);
    m_nearest = FindClosestElement();
}

void UIElasticScroll::RecalculateLayout() {
    RowOf(Scroll()).Recalculate();
    for (const Live<ElasticScrollElementView>& element : m_elements) {
        // With pivots in the middle a card grows evenly to all sides, and the anchored positions
        // in MakeRoomFor are those of the card centres.
        UIHelper::SetPivotWithCurrentPosition(RectOf(*element), kMiddle);
        UIHelper::SetPivotWithCurrentPosition(element->ElementRoot(), kMiddle);
    }
    if (auto* fading = Object().GetComponent<UIAbstractScrollFadingHandler>()) fading->ResetFadeAlpha();
}

ElasticScrollElementView* UIElasticScroll::FindClosestElement() const {
    return m_elements.empty() ? nullptr : NearestTo(Scroll(), m_elements);
}

int UIElasticScroll::SelectedIndex() const {
    const auto selected =
        std::ranges::find(m_elements, FindClosestElement(), &Live<ElasticScrollElementView>::Get);
    return selected == m_elements.end() ? -1 : static_cast<int>(selected - m_elements.begin());
}

void UIElasticScroll::OnDragBegan() {
    Live(Object().GetComponent<UIMainFastScroller>())->TryStopScroll();
    StopRoutine(m_snap);
    m_isScrolling = m_deselects = true;
    m_passedOthers = false;
    PlaySound(SoundEventType::UIMetaDailyWindowSlide);
}

/// A pull beyond the first card moves nothing, and so leaves it chosen.
void UIElasticScroll::OnValueChanged(Vector2 position) {
    if (m_deselects && std::abs(position.x) > kAtTheStart) {
        m_deselects = false;
        DeselectElement.Raise();
    }
    const Live nearest = FindClosestElement();
    if (!nearest) return;
    if (m_nearest && m_nearest != nearest) {
        m_passedOthers = true;
        // Must come before the new card gets its look. Resetting lays the others out without extra
        // room and hides the frames, which would undo what the new card had been given.
        SetElementDefaultDragValues(*m_nearest);
    }
    m_nearest = nearest;
    // The card from which a drag set out still shrinks by its distance. Once another one has
    // become the nearest, the look stays at 0 until the snap.
    const bool staysSmall = DisableEffectsWhenScrolling && m_isScrolling && m_passedOthers;
    SetLook(*nearest, staysSmall ? 0 : NearnessOf(*nearest));
}

Routine UIElasticScroll::Snap() {
    // A fast row coasts on first, so the card chosen is the one nearest after slowing down, not
    // the one nearest at release.
    co_yield RoutineWait::Until(
        [this] { return glm::length(Scroll().Velocity()) <= ScrollVelocityThreshold; });
    Scroll().StopMovement();
    const Live nearest = FindClosestElement();
    if (nearest) {
        SelectElement.Raise(SelectedIndex());
        Live(Object().GetComponent<UIMainFastScroller>())->ScrollTo(*nearest, [this](bool hasEnded) {
            OnForceScrollingStateChanged(hasEnded);
        });
    }
    m_isScrolling = false;
}

void UIElasticScroll::OnForceScrollingStateChanged(bool isScrollingEnded) {
    m_passedOthers = false;
    const Live nearest = FindClosestElement();
    if (!isScrollingEnded || !nearest) return;
    PlaySound(SoundEventType::UIMetaDailyWindowSlidePick);
    SelectElement.Raise(SelectedIndex());
    UICollectionScroller::ScrollTo(Scroll(), RectOf(*nearest), {.Axis = ScrollAxis::Horizontal});
}

// Gives 1 up to 32 units from the middle and 0 from 420 on. At 226 units it is (420 - 226) / 388 =
// 0.5, which SetLook turns into a scale of 1.09.
float UIElasticScroll::NearnessOf(const ElasticScrollElementView& element) const {
    const float distance = std::abs(WayToTheMiddle(Scroll(), element).x);
    return std::clamp((MAX_DISTANCE - distance) / (MAX_DISTANCE - MIN_DISTANCE), 0.0f, 1.0f);
}

void UIElasticScroll::SetLook(ElasticScrollElementView& element, float nearness) const {
    if (ScaleMainRect) MakeRoomFor(element, std::lerp(1.0f, SELECTED_REWARD_SCALE, nearness));
    for (const ElasticScrollElementNestedObject* nested : element.NestedObjects()) {
        RectTransform& rect = RectOf(*nested);
        rect.SetAnchoredPosition(
            {rect.AnchoredPosition().x, std::lerp(nested->DefaultYPos, nested->SelectedYPos, nearness)});
    }
    ShowFrames(nearness);
}

// Places the others by counting steps from the given card, which itself stays put. A card of 300
// with a spacing of 20 makes steps of 320, and at a scale of 1.18 it sticks out by 0.18 * 300 / 2
// = 27 on each side. Its right neighbour so stands 347 away and the next one 667. A scale of 1
// brings back the regular steps. The cards are taken to be equally wide.
void UIElasticScroll::MakeRoomFor(const ElasticScrollElementView& element, float scale) const {
    element.ElementRoot().SetLocalScale(Vector3(scale));
    const RectTransform& middle = RectOf(element);
    const float width = element.ElementRoot().Size().x,
                step = width + static_cast<float>(RowOf(Scroll()).Spacing);
    for (const Live<ElasticScrollElementView>& other : m_elements) {
        const int places = other->GetTransform().SiblingIndex() - middle.SiblingIndex();
        if (places == 0) continue;
        const float room = std::copysign((scale - 1) * width / 2, static_cast<float>(places));
        const float x = middle.AnchoredPosition().x + step * static_cast<float>(places) + room;
        RectOf(*other).SetAnchoredPosition({x, RectOf(*other).AnchoredPosition().y});
    }
}

void UIElasticScroll::ShowFrames(float nearness) const {
    const bool isLast = AlternativeFrame && SelectedIndex() == std::ssize(m_elements) - 1;
    const FrameLook& look = isLast ? *AlternativeFrame : m_standardFrame;
    for (Image* frame : PartsNamed<Image>(*this, "SelectionFrame")) {
        frame->Sprite = look.Sprite;
        frame->Color = look.Color;
        frame->Color.A = nearness;
    }
}

void UIEndlessScroll::OnCreated() { Scroll().ValueChanged.Add(this, &UIEndlessScroll::OnValueChanged); }

void UIEndlessScroll::SetElements(Elements elements) {
    m_elements = std::move(elements);
    LayoutPaddings& paddings = RowOf(Scroll()).Paddings;
    if (Scroll().IsHorizontal) {
        paddings.Left = paddings.Right = PADDINGS_HORIZONTAL;
    } else {
        paddings.Top = paddings.Bottom = PADDINGS_VERTICAL;
    }
    RowOf(Scroll()).Recalculate();
    // Lets the next value change arrange the row anew, even where the same element is nearest
    // again.
    m_nearest = nullptr;
    const ScrollAxis axis = Scroll().IsHorizontal ? ScrollAxis::Horizontal : ScrollAxis::Vertical;
    UICollectionScroller::ScrollTo(Scroll(), RectOf(*m_elements.front()), {.Axis = axis});
}

void UIEndlessScroll::OnValueChanged(Vector2) {
    if (m_elements.empty()) return;
    const Live nearest = NearestTo(Scroll(), m_elements);
    if (m_nearest == nearest) return;
    // Stored before the row changes, so that a value change caused by SetScrolled below finds the
    // same element and returns at once.
    m_nearest = nearest;
    // What is in sight stays where it is.
    const Vector2 before = WayToTheMiddle(Scroll(), *nearest);
    MoveAround(*nearest);
    RowOf(Scroll()).Recalculate();
    // When an element that takes up 320 goes from the front to the back, the nearest one slips 320
    // towards the start, and Scrolled has to go down by 320 too. On the y axis Scrolled counts the
    // other way, hence the minus.
    const Vector2 moved = before - WayToTheMiddle(Scroll(), *nearest);
    Scroll().SetScrolled(Scroll().Scrolled() + Vector2(moved.x, -moved.y));
}

/// Until it has as many on one side as on the other.
void UIEndlessScroll::MoveAround(const UIElement& middle) const {
    const int last = middle.GetTransform().Parent()->ChildCount() - 1;
    // The number of children before the middle one less the number after it. Each move evens out
    // two: with five children and the nearest at index 3 it is 6 - 4 = 2, so one child moves and
    // the nearest ends at index 2. With an even number the sides still differ by one.
    const int surplus = 2 * middle.GetTransform().SiblingIndex() - last;
    for (int i = 0; i < (std::abs(surplus) + 1) / 2; ++i)
        middle.GetTransform().Parent()->Child(surplus > 0 ? 0 : last).SetSiblingIndex(surplus > 0 ? last : 0);
}

}  // namespace zarn
