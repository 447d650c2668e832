#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/logging/HVException.h"
#include "platform/math/Math.h"
#include "platform/values/Enum.h"

namespace zarn::view {

ENUM(GesturePhaseType, Began, Drag, Ended)
/// Whose callbacks a pointer gets: those of a finger, of a button, both, or nobody's.
ENUM(GestureEventType, Gesture, Mouse, GestureAndMouse, None)
ENUM(MouseButtonType, Left, Right, Middle)

HV_EXCEPTION(GestureManagerException, HVException,
             "Holmvik.Zarn.Scenes.Battle.Input.GestureManagerException");

inline constexpr int kNoFinger = -1;

/// One finger or button, from its press to its release. Positions are pixels of the screen.
struct Gesture {
    int FingerId = kNoFinger;
    GesturePhaseType Phase{};
    Vector2 Position{0}, OriginalPosition{0}, DeltaPosition{0};
    bool FingerWasWithinSpots = true;  // it has never gone far enough for a drag
    bool IsLongTap = false;
    bool IsLost = false;         // it ended because the player left the game: he has not chosen its place
    bool IsAccompanied = false;  // another one has pressed something meanwhile
    bool IsRefusedAim = false;   // it was to tell the place for what the game has just refused
    int TapCount = 1;            // 2 for the second of a double tap, and so on
    int OriginalTime = 0;
    view::GestureEventType GestureEventType{};

    bool IsFinger() const { return Is(GestureEventType::Gesture) || Is(GestureEventType::GestureAndMouse); }
    bool IsButton() const { return Is(GestureEventType::Mouse) || Is(GestureEventType::GestureAndMouse); }
    /// Whether it has chosen its place. A thumb often lies there while the other one works, and means
    /// nothing.
    bool IsClick() const {
        return !Is(GestureEventType::None) && FingerWasWithinSpots && !IsLost &&
               !(IsLongTap && IsAccompanied);
    }
    /// Whether something is to happen at that place.
    bool IsTap() const { return IsClick() && !IsRefusedAim; }
    std::string ToString() const;

 private:
    bool Is(view::GestureEventType type) const { return GestureEventType == type; }
};

namespace GestureManagerUtils {

inline constexpr int GESTURE_COUNT_MAX = 15;

/// The left button is a finger too.
GestureEventType GetInvokeEventsByTouchId(int pointerId);
MouseButtonType GetEngineMouseIdByGUITouchId(int pointerId);
/// Milliseconds of real time.
int Now();

}  // namespace GestureManagerUtils

/// The fingers and buttons that are down. An id that none of them has throws GestureManagerException.
class GesturesModel {
 public:
    const std::map<int, Gesture>& Gestures() const { return m_gestures; }
    int GestureCount() const { return static_cast<int>(m_gestures.size()); }
    /// Without the buttons that are no finger.
    std::vector<Gesture> Fingers() const;
    bool HasGesture(int fingerId) const { return m_gestures.contains(fingerId); }
    Gesture GetGesture(int fingerId) const;
    /// The newest finger, as it was at its press.
    const Gesture& LastGesture() const { return m_lastGesture; }

    void SetGesture(int fingerId, const Gesture& gesture);
    /// It gets the lowest id that is free.
    int AddGestureAndSetAsLast(Gesture gesture);
    void RemoveGesture(int fingerId);

 private:
    void CheckActive(int fingerId) const;

    std::map<int, Gesture> m_gestures;
    Gesture m_lastGesture;
};

}  // namespace zarn::view
