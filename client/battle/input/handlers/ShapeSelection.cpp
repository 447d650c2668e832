/*
 * Selects units by a rectangle or a freehand outline drawn on the screen. Both shapes share one
 * course: OnStart settles whether to add, the first finger calls Touch, drags feed the renderer
 * and the camera mover, and the last lift calls Finish. The add mode lives in PlayerSelection
 * rather than here, so it has to be put back to Replace when the shape is done or broken off.
 */
#include "client/battle/input/handlers/ShapeSelection.h"

#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/selection/EntitySelectionHelper.h"

namespace zarn::view {

namespace {

using namespace EntitySelectionHelper;

bool IsAdding() { return PlayerSelection().SelectionMode() == UnitSelectionMode::Add; }
bool Is(const std::optional<Gesture>& finger, const Gesture& gesture) {
    return finger && finger->FingerId == gesture.FingerId;
}

}  // namespace

void GHSelectionShape::OnStart() {
    m_firstGesture = true;
    m_selectionModeAdd = IsHotkeyPressed();
    if (m_selectionModeAdd) PlayerSelection().SetSelectionMode(UnitSelectionMode::Add);
}

void GHSelectionShape::OnStop() {
    m_cameraMover.Stop();
    // Undoes only an Add that OnStart set for the hotkey; a mode set elsewhere is left alone here.
    if (std::exchange(m_selectionModeAdd, false))
        PlayerSelection().SetSelectionMode(UnitSelectionMode::Replace);
}

void GHSelectionShape::Touch() {
    // The flag is used up even when adding, so later fingers of the same activation never clear
    // the selection.
    if (std::exchange(m_firstGesture, false) && !IsAdding()) PlayerSelection().ClearSelection();
}

// The selection comes first, because the layout change may stop this handler, and OnStop clears
// the renderer and can reset the mode that IsAdding reads.
void GHSelectionShape::Finish(const std::function<void(bool add)>& select) {
    select(IsAdding());
    Dispatcher().ActivateLayoutBySelection();
    PlayerSelection().SetSelectionMode(UnitSelectionMode::Replace);
}

void GHSelectionRectangle::OnStart() {
    GHSelectionShape::OnStart();
    Renderer.Clear();
}

void GHSelectionRectangle::OnStop() {
    m_startFinger = m_endFinger = std::nullopt;
    Renderer.Clear();
    GHSelectionShape::OnStop();
}

void GHSelectionRectangle::OnShortTapBegan(const Gesture& gesture) {
    if (Gestures().FingerCount() > 2) return;
    // When one of two fingers lifts and another comes down, the new one fills the free slot and
    // the rectangle goes on without a new Touch.
    if (!m_startFinger && !m_endFinger) {
        Touch();
        Renderer.SetStartPoint(gesture.OriginalPosition);
    }
    (m_startFinger ? m_endFinger : m_startFinger) = gesture;
    FollowFingers();
}

void GHSelectionRectangle::OnTapDrag(const Gesture& gesture) {
    if (Is(m_startFinger, gesture)) m_startFinger = gesture;
    if (Is(m_endFinger, gesture)) m_endFinger = gesture;
    FollowFingers();
    m_cameraMover.OnTapDrag(gesture);
}

void GHSelectionRectangle::OnTapEnded(const Gesture& gesture) {
    if (Is(m_startFinger, gesture)) {
        BattleHud().CountStatistic(
            ActivationWay == SelectRectangleActivationWay::TapDrag ? "UISelectTapDrag" : "UISelectLongTap");
        m_startFinger.reset();
    } else if (Is(m_endFinger, gesture)) {
        if (ActivationWay == SelectRectangleActivationWay::LongTap)
            BattleHud().CountStatistic("UISelectLongTapTwoFingers");
        m_endFinger.reset();
    }
    // While one finger remains, the rectangle stays open, and the corner of the lifted one keeps
    // its last place.
    if (m_startFinger || m_endFinger) return;
    Finish([rect = Renderer.SelectionScreenRect()](bool add) {
        add ? AddSelectUnitsByRectangle(rect) : SelectUnitsByRectangle(rect);
    });
}

// A corner under a finger stays there; one without stays on its ground.
void GHSelectionRectangle::OnUpdate() {
    // The corners are worked out anew first, and then those under fingers are put back; the other
    // way round the fingers would lose them.
    if (!m_cameraMover.Update()) return;
    Renderer.RecalculatePoints();
    FollowFingers();
}

void GHSelectionRectangle::FollowFingers() {
    // A first finger dragged from (100, 100) to (300, 200) spans just that. A second at (500, 400)
    // takes over the start, so the rectangle then lies between (300, 200) and (500, 400).
    if (m_startFinger) Renderer.SetEndPoint(m_startFinger->Position);
    if (m_endFinger) Renderer.SetStartPoint(m_endFinger->Position);
}

void GHSelectionPolygon::OnStop() {
    m_fingerId = kNoFinger;
    Renderer.Clear();
    GHSelectionShape::OnStop();
}

void GHSelectionPolygon::OnShortTapBegan(const Gesture& gesture) {
    if (m_fingerId != kNoFinger) return;
    m_fingerId = gesture.FingerId;
    Touch();
    Renderer.AddPoint(m_lastPoint = gesture.Position);
    Renderer.SetCurrentPoint(gesture.Position);
}

void GHSelectionPolygon::OnTapDrag(const Gesture& gesture) {
    constexpr float kLeastStep = 5;  // pixels
    if (gesture.FingerId != m_fingerId) return;
    m_cameraMover.OnTapDrag(gesture);
    // Distance counts from the last stored point, not the last event: two moves of 3 pixels in a
    // line store one point, at 6. The current point follows every move regardless.
    if (glm::distance(gesture.Position, m_lastPoint) > kLeastStep)
        Renderer.AddPoint(m_lastPoint = gesture.Position);
    Renderer.SetCurrentPoint(gesture.Position);
}

void GHSelectionPolygon::OnTapEnded(const Gesture& gesture) {
    if (gesture.FingerId != m_fingerId) return;
    Finish([this](bool add) {
        (add ? AddSelectUnitsByPolygon : SelectUnitsByPolygon)(Renderer.SelectionScreenPolygon());
    });
}

void GHSelectionPolygon::OnUpdate() {
    if (m_cameraMover.Update()) Renderer.RecalculatePoints();
}

}  // namespace zarn::view
