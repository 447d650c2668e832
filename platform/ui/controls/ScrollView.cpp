/*
 * Moves a content element behind a viewport by drags, the wheel and its own velocity. The scrolled
 * distance is measured from the two elements whenever it is needed, so moves made from elsewhere
 * count too. During a drag the pointer places the content and the late update derives a velocity
 * from that; after the release the late update lets the content coast and brings it back from
 * beyond its ends. Scrolled distances grow to the right and downwards, but velocities describe the
 * content itself with y upwards, hence the flipped sign of x throughout.
 */
#include "platform/ui/controls/ScrollView.h"

#include <cmath>

#include "platform/tasks/FrameLoop.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Look.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

// Coasting only ever multiplies the speed and would never quite reach 0, so anything slower than
// this counts as standing still.
constexpr float kStandstill = 1;  // units a second

/// How far the content follows a pull of `beyond` over its end.
float Pulled(float beyond, float viewport) {
    // The first units follow at 0.55 and the rest ever less, so the pull stays below the size of
    // the viewport: 100 units beyond a viewport of 100 give 100 / 1.55 * 0.55, about 35.
    return viewport <= 0 ? 0 : beyond / (std::abs(beyond) * 0.55f / viewport + 1) * 0.55f;
}

/// Moves towards a target like a well-damped spring that gets there in about `time` seconds.
float Damped(float from, float to, float& velocity, float time, float delta) {
    // Solves the critically damped spring exactly, so long frames do not make it overshoot by
    // themselves. From rest, 10 units off, with a time of 0.1 and a delta of 0.02, the stiffness
    // is 20, the drift 4 and the decay 0.67, which leaves 14 * 0.67, about 9.4 units. The lower
    // limit keeps a time of 0 from dividing by zero.
    const float stiffness = 2 / std::max(time, 1e-4f), passed = stiffness * delta;
    const float decay = std::exp(-passed), distance = from - to;
    const float drift = (velocity + stiffness * distance) * delta;
    velocity = (velocity - stiffness * drift) * decay;
    return to + (distance + drift) * decay;
}

}  // namespace

Vector2 ScrollView::Scrolled() const {
    const RectTransform& viewport = Viewport();
    const RectTransform& content = Content();
    const Rect inner = content.LocalRect(), outer = viewport.LocalRect();
    const Vector2 scale{content.LocalScale()}, place{content.LocalPosition()};
    // The left edges and the upper edges are compared in the space of the viewport, which needs
    // the content to be its direct child. A viewport starting at -100 and content starting at -130
    // give 30.
    return {outer.X - place.x - inner.X * scale.x,
            place.y + (inner.Y + inner.Height) * scale.y - (outer.Y + outer.Height)};
}

Vector2 ScrollView::Range() const {
    // Content smaller than the viewport gives 0, not a negative range, so Allowed() always has
    // valid limits.
    return glm::max(Content().Size() * Vector2(Content().LocalScale()) - Viewport().Size(), Vector2(0));
}

void ScrollView::MoveTo(Vector2 scrolled) {
    const Vector2 change = scrolled - Scrolled();
    // Adds a difference to the anchored position, so the anchors and the pivot of the content do
    // not matter. A direction that is switched off stays put.
    const Vector2 move{IsHorizontal ? -change.x : 0, IsVertical ? change.y : 0};
    if (move != Vector2(0)) Content().SetAnchoredPosition(Content().AnchoredPosition() + move);
}

void ScrollView::SetScrolled(Vector2 scrolled) {
    const Vector2 before = Scrolled();
    MoveTo(scrolled);
    // Without this the late update would take the jump for a quick drag and turn it into velocity.
    m_lastScrolled = Scrolled();
    m_scrolledAtStart += m_lastScrolled - before;  // a drag goes on from the new place
    RaiseIfMoved();
}

Vector2 ScrollView::NormalizedPosition() const {
    const Vector2 range = Range(), scrolled = Scrolled();
    // A direction without any range reports its start: 0 for the left, 1 for the top.
    return {range.x > 0 ? scrolled.x / range.x : 0, range.y > 0 ? 1 - scrolled.y / range.y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    SetScrolled(Vector2{position.x, 1 - position.y} * Range());
}

Vector2 ScrollView::Allowed(Vector2 scrolled) const { return glm::clamp(scrolled, Vector2(0), Range()); }

void ScrollView::RaiseIfMoved() {
    const Vector2 scrolled = Scrolled();
    if (glm::length(scrolled - m_raised) < 1e-3f) return;
    // Stored before the event is raised, so a handler that scrolls to the same place does not set
    // it off again. Moves too small to report add up, as the stored place stays until one is
    // raised.
    m_raised = scrolled;
    ValueChanged.RaiseGuarded("A handler of a scroll view failed", NormalizedPosition());
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    // Without a drag `value_or` yields the pointer's own id, so any pointer may begin; during one,
    // only the same pointer passes.
    if (!HasContent() || m_draggingPointer.value_or(event.PointerId) != event.PointerId) return;
    m_draggingPointer = event.PointerId;
    m_velocity = Vector2(0);
    m_dragStart = Canvas::ScreenToLocal(Viewport(), event.Position);
    m_scrolledAtStart = m_lastScrolled = Scrolled();
    DragBegan.RaiseGuarded("A handler of a drag failed");
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (m_draggingPointer != event.PointerId || !HasContent()) return;
    const Vector2 moved = Canvas::ScreenToLocal(Viewport(), event.Position) - m_dragStart;
    // Counted from the start of the drag, not from the last event, so a pull beyond the end is
    // undone along the same way. Started at 20 and dragged down by 50, the content wants -30,
    // which in a viewport of 100 becomes about -14.
    const Vector2 wanted = m_scrolledAtStart + Vector2{-moved.x, moved.y}, allowed = Allowed(wanted);
    const Vector2 beyond = wanted - allowed, viewport = Viewport().Size();
    MoveTo(IsElastic ? allowed + Vector2{Pulled(beyond.x, viewport.x), Pulled(beyond.y, viewport.y)}
                     : allowed);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
    if (m_draggingPointer != event.PointerId) return;
    // The velocity gathered during the drag is kept for coasting. The pointer is let go first, so
    // handlers already see the drag as over.
    m_draggingPointer.reset();
    DragEnded.RaiseGuarded("A handler of a drag failed");
}

void ScrollView::OnScroll(const PointerEvent& event) {
    if (!HasContent()) return;
    m_velocity = Vector2(0);
    // A view that only scrolls sideways also follows an ordinary wheel: -1 downwards moves it one
    // `WheelStep` to the right.
    const float along = event.Scroll.x != 0 || IsVertical ? event.Scroll.x : -event.Scroll.y;
    SetScrolled(Allowed(Scrolled() + Vector2{along, -event.Scroll.y} * WheelStep));
}

void ScrollView::OnLateUpdate() {
    if (!HasContent()) return;
    const auto delta = static_cast<float>(FrameLoop::Current().Delta(FrameClock::Unscaled).count());
    // A frame without time cannot give a velocity, since that divides by `delta`, but moves made
    // by others are still reported.
    if (delta <= 0) return RaiseIfMoved();

    Vector2 scrolled = Scrolled();
    if (IsDragging()) {
        const Vector2 change = (scrolled - m_lastScrolled) / delta;
        const Vector2 velocity = HasInertia ? Vector2{-change.x, change.y} : Vector2(0);
        // Smooths the velocity over about a tenth of a second. A pointer held still before its
        // release lets it fade, so the content does not fly off.
        m_velocity = glm::mix(m_velocity, velocity, std::min(delta * 10, 1.0f));
    } else {
        const Vector2 allowed = Allowed(scrolled);
        Vector2 speed{-m_velocity.x, m_velocity.y};
        for (int axis = 0; axis < 2; ++axis) {
            if (!(axis == 0 ? IsHorizontal : IsVertical)) {
                speed[axis] = 0;
            } else if (std::abs(scrolled[axis] - allowed[axis]) > 0.01f) {
                scrolled[axis] = IsElastic
                                     ? Damped(scrolled[axis], allowed[axis], speed[axis], Elasticity, delta)
                                     : allowed[axis];
                // The spring only approaches its target, so the last tenth of a unit is skipped
                // and the movement ends.
                if (std::abs(scrolled[axis] - allowed[axis]) < 0.1f) scrolled[axis] = allowed[axis];
                if (!IsElastic || scrolled[axis] == allowed[axis]) speed[axis] = 0;
            } else if (speed[axis] != 0) {
                // The power makes the loss independent of the frame rate: at 0.135 a speed of 1000
                // is 135 after one second, however many frames that took.
                speed[axis] *= HasInertia ? std::pow(Deceleration, delta) : 0;
                if (std::abs(speed[axis]) < kStandstill) speed[axis] = 0;
                // This may carry the content past its end; the branch above then takes over in the
                // next frame with the speed that is left.
                scrolled[axis] += speed[axis] * delta;
            }
        }
        m_velocity = {-speed.x, speed.y};
        MoveTo(scrolled);
    }
    m_lastScrolled = scrolled;
    RaiseIfMoved();
}

void ScrollView::OnDisabled() {
    // A view that is switched off in the middle of a drag would otherwise wait for a pointer whose
    // end may not reach it. DragEnded is not raised here.
    m_draggingPointer.reset();
    m_velocity = Vector2(0);
}

void ScrollView::OnCopied(const CopyMap& copies) {
    // The copy has to move its own viewport and content instead of those of the original.
    copies.Redirect(m_viewport);
    copies.Redirect(m_content);
}

void ScrollView::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, 6 * look::kRowHeight});
    SceneObject& viewport = SceneObject::Create("Viewport", &GetTransform());
    RectOf(viewport).Fill();
    viewport.AddComponent<RectMask>();
    Image& background = viewport.AddComponent<Image>();
    background.Color = look::kPanel;
    background.CornerRadius = look::kRadius;

    SceneObject& content = SceneObject::Create("Content", &viewport.GetTransform());
    RectTransform& rect = RectOf(content);
    // The content spans the width of the viewport and hangs from its upper edge with a height of
    // 0. With the pivot up there too, it grows downwards once it gets a height.
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetPivot({0, 1});
    rect.SetOffsets({0, 0}, {0, 0});
    SetViewport(viewport);
    SetContent(content);
}

}  // namespace zarn
