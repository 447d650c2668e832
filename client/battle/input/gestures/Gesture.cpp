/*
 * Keeps the pressed fingers and buttons in a map by finger id, and sorts raw pointer ids into
 * finger and button events. A finger id is a slot in that map, not the id of the pointer:
 * AddGestureAndSetAsLast hands it out, and it holds until RemoveGesture frees it for another
 * press. GetGesture returns a copy, so a change counts only once SetGesture has stored it.
 */
#include "client/battle/input/gestures/Gesture.h"

#include "platform/tasks/FrameTime.h"

namespace zarn::view {

namespace {

constexpr int kLeftButton = -1, kRightButton = -2, kMiddleButton = -3;
const std::string kInvalidFinger = "GestureManager::Invalid fingerId";

std::string PointText(Vector2 point) { return fmt::format("({:.2f}, {:.2f})", point.x, point.y); }

}  // namespace

std::string Gesture::ToString() const {
    return fmt::format(
        "Id = {}, Phase = {}, Position = {}, OriginalPosition = {}, DeltaPosition = {}, FingerWasWithinSpots "
        "= {}, "
        "IsLongTap = {}, TapCount = {}, OriginalTime = {}",
        FingerId, Phase, PointText(Position), PointText(OriginalPosition), PointText(DeltaPosition),
        FingerWasWithinSpots, IsLongTap, TapCount, OriginalTime);
}

GestureEventType GestureManagerUtils::GetInvokeEventsByTouchId(int pointerId) {
    if (pointerId >= 0) return GestureEventType::Gesture;
    // A left press (-1) thus passes both IsFinger() and IsButton(), while -2 and -3 pass only the
    // latter.
    return pointerId == kLeftButton ? GestureEventType::GestureAndMouse : GestureEventType::Mouse;
}

MouseButtonType GestureManagerUtils::GetEngineMouseIdByGUITouchId(int pointerId) {
    if (pointerId == kMiddleButton) return MouseButtonType::Middle;
    // Touches from 0 up come out as Left too, so ask IsButton() before relying on the answer.
    return pointerId == kRightButton ? MouseButtonType::Right : MouseButtonType::Left;
}

int GestureManagerUtils::Now() {
    return static_cast<int>(std::chrono::round<std::chrono::milliseconds>(RealTime()).count());
}

// The order is that of the ids, not of the presses: a new finger that takes over id 0 comes first.
std::vector<Gesture> GesturesModel::Fingers() const {
    std::vector<Gesture> fingers;
    for (const auto& [fingerId, gesture] : m_gestures) {
        if (gesture.IsFinger()) fingers.push_back(gesture);
    }
    return fingers;
}

void GesturesModel::CheckActive(int fingerId) const {
    if (HasGesture(fingerId)) return;
    throw GestureManagerException(fmt::format("{} (fingerId={})", kInvalidFinger, fingerId), kInvalidFinger);
}

Gesture GesturesModel::GetGesture(int fingerId) const {
    CheckActive(fingerId);
    return m_gestures.at(fingerId);
}

void GesturesModel::SetGesture(int fingerId, const Gesture& gesture) {
    using GestureManagerUtils::GESTURE_COUNT_MAX;
    if (fingerId < 0 || fingerId >= GESTURE_COUNT_MAX) {
        throw GestureManagerException(
            fmt::format("{} (fingerId={}, gestureCountMax={})", kInvalidFinger, fingerId, GESTURE_COUNT_MAX),
            kInvalidFinger);
    }
    m_gestures[fingerId] = gesture;
}

int GesturesModel::AddGestureAndSetAsLast(Gesture gesture) {
    using GestureManagerUtils::GESTURE_COUNT_MAX;
    if (GestureCount() == GESTURE_COUNT_MAX) {
        const std::string exceeded = "GestureManager::Exceeded the maximum number of gestures";
        throw GestureManagerException(fmt::format("{} ({})", exceeded, GESTURE_COUNT_MAX), exceeded);
    }
    // With 0 and 2 taken, the new one gets 1. The check above leaves at least one id below the
    // maximum free, so the search ends within the range that SetGesture accepts.
    gesture.FingerId = 0;
    while (HasGesture(gesture.FingerId)) ++gesture.FingerId;
    m_gestures[gesture.FingerId] = gesture;
    // This copy outlives the release, so a tap can still be reported after its finger has left the
    // map.
    if (gesture.IsFinger()) m_lastGesture = gesture;
    return gesture.FingerId;
}

void GesturesModel::RemoveGesture(int fingerId) {
    CheckActive(fingerId);
    m_gestures.erase(fingerId);
}

}  // namespace zarn::view
