#pragma once
#include <optional>

#include "client/battle/camera/AbstractBattlefieldCamera.h"
#include "client/battle/input/gestures/AbstractGestureHandler.h"

namespace zarn::view {

ENUM(CameraTranslateStyle, None, Distance, DistanceAndRotation)

/// One finger drags the ground and can fling it; two zoom and twist. The wheel zooms, and the right button
/// turns.
class GHAbstractCameraControl : public AbstractGestureHandler {
 public:
    void OnStart() override;
    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;
    void OnPointerDown(const Gesture& gesture, MouseButtonType button) override;
    void OnPointerMove(const Gesture& gesture, MouseButtonType button) override;
    void OnMouseWheel(Vector2 position, float wheelCount) override;

 private:
    struct Sample {
        Vector2 Point{0};
        double Time = 0;  // seconds
    };

    void Pan(const Gesture& gesture);
    void Fling(const Gesture& gesture) const;
    void Pinch(const Gesture& one, const Gesture& other);
    float Twist(const Gesture& one, const Gesture& other);
    void CheckUnturned();
    void TakeOriginalIfNeeded();
    void AnchorFingers();
    void GoOnFromHere();
    Vector2 InitialPosition(const Gesture& gesture) const;

    // A pan or a pinch counts from where the camera and the fingers were when it began.
    bool m_needInitial = true;
    CameraLocation m_original;
    std::map<int, Gesture> m_anchors;    // the fingers as they were then, by their ids
    float m_originalRotationOfTurn = 0;  // by the right button
    CameraTranslateStyle m_cameraTranslateStyle{};

    bool m_ignoreFingers = false;  // there were too many, until one comes alone
    bool m_isTwoFingers = false;
    bool m_frictionEnabled = false;
    Sample m_lastSample, m_previousSample;
    bool m_suppressErrorInvalidCamRotationY = false;
};

/// Waits for a clean tap of one finger, and lets the camera be moved meanwhile. A double tap counts once.
class GHAbstractClickHandler : public GHAbstractCameraControl {
 public:
    void OnStart() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;

 protected:
    virtual void OnBattleMapClick(const Gesture& gesture) = 0;

 private:
    int m_fingerId = kNoFinger;
};

/// Scrolls the camera while a finger that drags something rests near an edge of the screen.
class InputCameraMover {
 public:
    static constexpr int MOVABLE_BOTTOM_EDGE_SIZE_PERCENT = 20;  // of the screen's height, for all four edges
    static constexpr float CAMERA_MOVE_SPEED = 6;                // cells a second

    /// These two say whether it scrolls.
    bool OnTapDrag(const Gesture& gesture);
    bool Update() const;
    void Stop() { m_scroll.reset(); }
    Vector2 GesturePosition() const { return m_gesturePosition; }

 private:
    struct Scroll {
        Vector3 Origin, Velocity;
        int StartTime;
    };

    std::optional<Scroll> m_scroll;
    Vector2 m_gesturePosition{0};
};

}  // namespace zarn::view
