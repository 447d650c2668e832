#pragma once
#include "client/battle/input/gestures/GHAbstractCameraControl.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/selection/SelectionShapes.h"

namespace zarn::view {

/// Selects the units within a shape that the player draws; with the hotkey it adds them. Near the edges of
/// the screen the camera goes along.
class GHSelectionShape : public AbstractGestureHandler {
 public:
    void OnStart() override;
    void OnStop() override;

 protected:
    /// The first finger drops the selection, unless this adds.
    void Touch();
    /// `select` is told whether to add.
    void Finish(const std::function<void(bool add)>& select);

    InputCameraMover m_cameraMover;

 private:
    bool m_selectionModeAdd = false, m_firstGesture = true;
};

/// One finger spans it from where it began, or two between them.
class GHSelectionRectangle final : public GHSelectionShape {
 public:
    UIBattleSelectionRectangleRenderer Renderer;
    SelectRectangleActivationWay ActivationWay{};

    void OnStart() override;
    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;
    void OnUpdate() override;

 private:
    void FollowFingers();

    // The first finger holds the renderer's end, and a second its start.
    std::optional<Gesture> m_startFinger, m_endFinger;
};

class GHSelectionPolygon final : public GHSelectionShape {
 public:
    UIBattleSelectionPolygonRenderer Renderer;

    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;
    void OnUpdate() override;

 private:
    int m_fingerId = kNoFinger;
    Vector2 m_lastPoint{0};
};

}  // namespace zarn::view
