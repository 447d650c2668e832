#pragma once
#include "client/battle/input/gestures/Gesture.h"

namespace zarn::view {

/// One meaning of the player's gestures. The manager has one active at a time; this class itself ignores
/// them.
class AbstractGestureHandler {
 public:
    AbstractGestureHandler() = default;
    AbstractGestureHandler(const AbstractGestureHandler&) = delete;
    virtual ~AbstractGestureHandler() = default;

    virtual void OnStart() {}
    virtual void OnStop() {}
    virtual void OnUpdate() {}

    /// A finger goes down.
    virtual void OnShortTapBegan(const Gesture&) {}
    /// It was lifted, and no second tap has followed. The gesture is as it was at the press.
    virtual void OnSingleTapBegan(const Gesture&) {}
    /// It rests.
    virtual void OnLongTapBegan(const Gesture&) {}
    virtual void OnTapDrag(const Gesture&) {}
    /// It no longer counts among those that are down.
    virtual void OnTapEnded(const Gesture&) {}

    virtual void OnPointerDown(const Gesture&, MouseButtonType) {}
    virtual void OnPointerMove(const Gesture&, MouseButtonType) {}
    virtual void OnPointerUp(const Gesture&, MouseButtonType) {}
    virtual void OnMouseWheel(Vector2 /*position*/, float /*wheelCount*/) {}
};

using GHEmpty = AbstractGestureHandler;

}  // namespace zarn::view
