#pragma once
#include "client/battle/input/gestures/GHAbstractCameraControl.h"
#include "client/battle/input/layouts/LayoutArguments.h"

namespace zarn::view {

class ClientEntity;

/// The usual meaning of gestures: a tap selects or gives an order (ClickHandlers.h), however long it lasts; a
/// drag moves the camera, or spans a rectangle when the finger has rested before; two fingers span one, too;
/// and a second tap that is dragged draws a lasso.
class GHIdle final : public GHAbstractCameraControl {
 public:
    void OnStart() override;
    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnSingleTapBegan(const Gesture& gesture) override;
    void OnLongTapBegan(const Gesture& gesture) override;
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;

 private:
    void OnFurtherFinger(const Gesture& gesture);
    void SelectByTwoFingers(const Gesture& second);
    void DispatchClick(const Gesture& gesture, const ClientEntity* previous);
    void AfterTapEnded(const ClientEntity* clickedEntity);
    AbstractGestureHandler& ActivateSelectionRectangle(const Gesture& gesture,
                                                       SelectRectangleActivationWay way);
    AbstractGestureHandler& ActivateSelectionPolygon(const Gesture& gesture);
    void PrepareShape();
    void ForgetTaps();

    /// The first tap on the ground, until it is known to stay alone. By then others may be selected, and the
    /// camera may look elsewhere.
    struct GroundClick {
        Vector3 Point;
        int SelectionVersion;
        std::vector<int> Units;  // their ids
    };

    int m_primaryFingerId = kNoFinger;    // it is alone, and may become a click
    int m_secondaryFingerId = kNoFinger;  // with the first it may become a tap of two
    int m_doubleTapFingerId = kNoFinger;  // it holds the second tap of two
    int m_rectangleFingerId = kNoFinger;  // it has rested long enough to span one
    Gesture m_savedPrimaryGesture;
    const ClientEntity* m_prevEntity = nullptr;  // of the tap before; only ever compared
    std::optional<GroundClick> m_groundClick;
    bool m_doubleClickToSelectionModeAdd = false;
};

/// Gives no orders: the camera, and the lasso. For those who only watch, and under the open list of scrolls.
class GHReplayIdle : public GHAbstractCameraControl {
 public:
    void OnTapDrag(const Gesture& gesture) override;
};

/// A spectator may also ask about what he sees.
class GHObserverReplay final : public GHReplayIdle {
 public:
    void OnSingleTapBegan(const Gesture& gesture) override;
};

}  // namespace zarn::view
