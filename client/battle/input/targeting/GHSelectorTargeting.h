#pragma once
#include <memory>

#include "client/battle/input/gestures/GHAbstractCameraControl.h"

namespace zarn::view {

class AbstractSelector;
class AbstractSubmitter;

/// Aims a scroll or an ability. While a finger rests or drags the selector shows what it would do there;
/// where it is lifted the submitter does it, unless that is on the cancel toggle.
class GHSelectorTargeting final : public AbstractGestureHandler {
 public:
    /// It becomes the active handler.
    void Initiate(std::shared_ptr<AbstractSubmitter> submitter, std::shared_ptr<AbstractSelector> selector,
                  bool canCastUnderFog);

    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnLongTapBegan(const Gesture& gesture) override { Aim(gesture); }
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;
    void OnUpdate() override;

 private:
    void Aim(const Gesture& gesture);
    void Lift();

    std::shared_ptr<AbstractSubmitter> m_submitter;
    std::shared_ptr<AbstractSelector> m_selector;
    bool m_canCastUnderFog = false;

    int m_fingerId = kNoFinger;
    std::optional<Vector2> m_fingerPos;  // while the selector is shown
    InputCameraMover m_cameraMover;
};

}  // namespace zarn::view
