#include "client/battle/input/handlers/GHIdle.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/CollectionUtils.h"
#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/IClickableAction.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/handlers/AICommandVisualizerHelper.h"
#include "client/battle/input/handlers/ClickHandlers.h"
#include "client/battle/input/handlers/UIBattleGestureHandlers.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/units/ClientUnit.h"
#include "client/phone/Vibro.h"
#include "platform/physics/Physics.h"

namespace zarn::view {

namespace {

using AICommandVisualizerHelper::SendUnitsMove;

constexpr int kDoubleTap = 2;

AbstractGestureHandler& BeginLasso(const Gesture& gesture) {
    Dispatcher().ActivateLayout(BattleLayout::SelectPolygon);
    GestureHandlers().SelectionPolygon.OnShortTapBegan(gesture);
    return GestureHandlers().SelectionPolygon;
}

void ClickOnAction(Vector2 screenPoint) {
    const std::optional<RayHit> hit =
        CastRay(FieldCamera().CachedCamera().ScreenPointToRay(screenPoint), 1 << IClickableAction::kLayer);
    if (!hit) return;
    if (auto* const action = hit->Body->Object().GetComponent<IClickableAction>()) action->OnClick();
}

}  // namespace

void GHIdle::OnStart() {
    GHAbstractCameraControl::OnStart();
    ForgetTaps();
}

void GHIdle::OnStop() {
    if (m_groundClick) SendUnitsMove(m_groundClick->Units, m_groundClick->Point);
    ForgetTaps();
    m_doubleClickToSelectionModeAdd = false;
    GHAbstractCameraControl::OnStop();
}

void GHIdle::ForgetTaps() {
    m_primaryFingerId = m_secondaryFingerId = m_doubleTapFingerId = m_rectangleFingerId = kNoFinger;
    m_prevEntity = nullptr;
    m_groundClick.reset();
}

void GHIdle::OnShortTapBegan(const Gesture& gesture) {
    m_groundClick.reset();
    if (Gestures().FingerCount() > 1) return OnFurtherFinger(gesture);
    m_savedPrimaryGesture = gesture;
    m_primaryFingerId = gesture.FingerId;
    if (gesture.TapCount == kDoubleTap) {
        m_doubleTapFingerId = gesture.FingerId;
    } else {
        m_prevEntity = nullptr;
    }
}

void GHIdle::OnFurtherFinger(const Gesture& gesture) {
    if (m_doubleTapFingerId != kNoFinger)
        return ActivateSelectionPolygon(Gestures().Model().GetGesture(m_doubleTapFingerId))
            .OnShortTapBegan(gesture);
    if (m_rectangleFingerId != kNoFinger)
        return ActivateSelectionRectangle(Gestures().Model().GetGesture(m_rectangleFingerId),
                                          SelectRectangleActivationWay::LongTap)
            .OnShortTapBegan(gesture);
    const bool mayBeTapOfTwo = Gestures().FingerCount() == 2 && m_primaryFingerId != kNoFinger;
    ForgetTaps();
    if (mayBeTapOfTwo) m_secondaryFingerId = gesture.FingerId;
    GHAbstractCameraControl::OnShortTapBegan(gesture);
}

void GHIdle::OnTapDrag(const Gesture& gesture) {
    const bool spansRectangle = gesture.FingerId == m_rectangleFingerId;
    ForgetTaps();
    if (gesture.TapCount == kDoubleTap) return ActivateSelectionPolygon(gesture).OnTapDrag(gesture);
    if (spansRectangle)
        return ActivateSelectionRectangle(gesture, SelectRectangleActivationWay::LongTap).OnTapDrag(gesture);
    GHAbstractCameraControl::OnTapDrag(gesture);
}

void GHIdle::OnLongTapBegan(const Gesture& gesture) {
    m_secondaryFingerId = kNoFinger;
    const std::vector<Gesture> fingers = Gestures().Model().Fingers();
    // Who zooms often rests one of the two.
    if (!std::ranges::all_of(fingers, &Gesture::FingerWasWithinSpots)) return;
    if (fingers.size() == 2) {
        const Gesture& other = fingers[fingers[0].FingerId == gesture.FingerId ? 1 : 0];
        return ActivateSelectionRectangle(gesture, SelectRectangleActivationWay::LongTap)
            .OnShortTapBegan(other);
    }
    if (fingers.size() > 2 || Dispatcher().LongTapLocker.IsLocked()) return;
    // The rectangle begins with a drag or a second finger. Without them it is a slow click.
    m_rectangleFingerId = gesture.FingerId;
    Vibro::Event(VibroEventType::ImpactLight);
}

// Entities have been dealt with at the release; the ground waits until no second tap can follow.
void GHIdle::OnSingleTapBegan(const Gesture& gesture) {
    const std::optional<GroundClick> click = std::exchange(m_groundClick, std::nullopt);
    if (!click) return;
    if (click->SelectionVersion != PlayerSelection().Version())
        return SendUnitsMove(click->Units, click->Point);
    if (PlayerSelection().IsEmpty()) ClickOnAction(gesture.OriginalPosition);
    m_doubleClickToSelectionModeAdd = HandleClick({.Point = click->Point});
    AfterTapEnded(nullptr);
}

void GHIdle::OnTapEnded(const Gesture& gesture) {
    const ClientEntity* const previous = std::exchange(m_prevEntity, nullptr);
    if (gesture.FingerId == m_doubleTapFingerId) m_doubleTapFingerId = kNoFinger;
    if (gesture.FingerId == m_rectangleFingerId) m_rectangleFingerId = kNoFinger;
    if (gesture.FingerId == m_secondaryFingerId) return SelectByTwoFingers(gesture);
    if (gesture.FingerId != m_primaryFingerId || Gestures().FingerCount() > 0)
        return GHAbstractCameraControl::OnTapEnded(gesture);
    m_primaryFingerId = kNoFinger;
    if (gesture.IsTap()) DispatchClick(gesture, previous);
}

void GHIdle::SelectByTwoFingers(const Gesture& second) {
    const Gesture first = m_savedPrimaryGesture;
    GHSelectionRectangle& rectangle = GestureHandlers().SelectionRectangle;
    ActivateSelectionRectangle(second, SelectRectangleActivationWay::Other).OnShortTapBegan(first);
    const RectI spanned = rectangle.Renderer.SelectionScreenRect();
    rectangle.OnTapEnded(second);
    rectangle.OnTapEnded(first);
    rectangle.Renderer.ShowAndSelfHide(spanned);
}

void GHIdle::DispatchClick(const Gesture& gesture, const ClientEntity* previous) {
    // The camera is on its way to the building, and something else lies under the finger.
    if (previous && previous == PlayerSelection().SelectedBuilding()) return AfterTapEnded(previous);
    const std::optional<PickedEntity> picked = EntitySelectionHelper::TryGetEntity(gesture.OriginalPosition);
    if (!picked) {  // not even ground
        m_doubleClickToSelectionModeAdd = false;
        return AfterTapEnded(nullptr);
    }
    const bool isDouble = gesture.TapCount > 1 && picked->Entity == previous;
    if (picked->Entity || isDouble) {
        m_doubleClickToSelectionModeAdd = HandleClick(
            {picked->Entity, picked->Point, isDouble, gesture.TapCount, m_doubleClickToSelectionModeAdd});
    } else if (gesture.TapCount == 1) {
        m_groundClick = {picked->Point, PlayerSelection().Version(),
                         CollectionUtils::GetEntityIdsByEntityList(PlayerSelection().SelectedUnits())};
    }
    AfterTapEnded(picked->Entity);
}

void GHIdle::AfterTapEnded(const ClientEntity* clickedEntity) {
    m_prevEntity = clickedEntity;
    PlayerSelection().SetSelectionMode(UnitSelectionMode::Replace);
}

void GHIdle::PrepareShape() {
    ForgetTaps();
    if (m_doubleClickToSelectionModeAdd) PlayerSelection().SetSelectionMode(UnitSelectionMode::Add);
    Vibro::Event(VibroEventType::ImpactLight);
}

AbstractGestureHandler& GHIdle::ActivateSelectionRectangle(const Gesture& gesture,
                                                           SelectRectangleActivationWay way) {
    PrepareShape();
    Dispatcher().ActivateLayout(BattleLayout::SelectRectangle, way);
    GestureHandlers().SelectionRectangle.OnShortTapBegan(gesture);
    return GestureHandlers().SelectionRectangle;
}

AbstractGestureHandler& GHIdle::ActivateSelectionPolygon(const Gesture& gesture) {
    PrepareShape();
    return BeginLasso(gesture);
}

void GHReplayIdle::OnTapDrag(const Gesture& gesture) {
    if (gesture.TapCount == kDoubleTap) return BeginLasso(gesture).OnTapDrag(gesture);
    GHAbstractCameraControl::OnTapDrag(gesture);
}

void GHObserverReplay::OnSingleTapBegan(const Gesture& gesture) {
    ClientEntity* const entity = EntitySelectionHelper::EntityAt(gesture.OriginalPosition);
    if (entity && HasEntityInfo(*entity)) BattleHud().ShowEntityInfo(*entity);
    PlayerSelection().SetSelectionMode(UnitSelectionMode::Replace);
}

}  // namespace zarn::view
