#pragma once
#include "client/battle/input/gestures/GHAbstractCameraControl.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/input/placement/DeployRules.h"

namespace zarn::view {

class PreBuilding;

/// Places a building: the player drags its ghost or taps another place, and confirms. One that is dragged
/// out of the menu is ordered where it is let go.
class GHBuildingSet final : public GHAbstractCameraControl {
 public:
    GHBuildingSet();
    ~GHBuildingSet() override;

    void CreatePreBuilding(const GHBuildingSetArgs& args);
    void ButtonOkClick();
    void ButtonCancelClick();

    /// For a tutorial. The area holds for later buildings too.
    void SetRestrictionArea(const RectI& area);
    void ResetRestrictionArea();

    /// The others throw without one.
    bool HasPreBuilding() const { return m_building != nullptr; }
    Point2I LocatedCell() const;
    RectI LocatedRect() const;
    int Angle() const;
    /// To go on with after an interruption.
    GHBuildingSetArgs SaveLayout() const;

    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;
    void OnUpdate() override;

 private:
    PreBuilding& Building() const;
    void Release();
    void LeaveForGroup();
    /// Tells the player why not.
    bool CanOrder() const;

    std::unique_ptr<PreBuilding> m_building;
    bool m_isRedeploy = false, m_isDragAndDrop = false;
    RectI m_restrictionArea = DeployRules::kUnlimited;

    int m_fingerId = kNoFinger;  // it is alone, and may move the building
    std::optional<Vector3>
        m_grip;  // while it holds it: from the ground under the finger to the building's middle
    InputCameraMover m_cameraMover;
};

}  // namespace zarn::view
