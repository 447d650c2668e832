#pragma once

#include "client/battle/camera/AbstractBattlefieldCamera.h"
#include "core/geometry/RectI.h"

namespace zarn::view {

/// Milliseconds of the game's time, or ticks.
ENUM(BattlefieldCameraMovementMeasure, BySystemTime, ByLogicTick)

/// The battle's camera. It keeps to the map, and tells the cells whether they are in view or near it, so
/// that what stands on the others can rest.
class BattlefieldCamera final : public AbstractBattlefieldCamera {
 public:
    float DistanceDefault = 30;
    Vector2 MapPadding{9, 5};                   // how near to the edges it looks
    float MaxVelocity = 2500, Friction = 7500;  // of a pan that is let go

    Vector3 EnsureRangePosition(Vector3 position) const override;

    using AbstractBattlefieldCamera::StartMovement;
    void StartMovement(CameraLocation target, int duration, BattlefieldCameraMovementMeasure durationMeasure,
                       bool isShortestRotation = true,
                       StopMovementStyle stopStyle = StopMovementStyle::Whatever);
    void StartMovement(Vector3 position, int duration, BattlefieldCameraMovementMeasure durationMeasure) {
        StartMovement(CameraLocation{position, RotationY(), Distance()}, duration, durationMeasure);
    }

    /// The map is a new one, whose cells have yet to hear what is in view.
    void OnSceneReset();

    void SaveLocation() { m_savedLocation = Location(); }
    const CameraLocation& SavedLocation() const { return m_savedLocation; }

    /// The cells under the screen with its margin, and under the screen alone.
    RectI VisibleCellRect() const { return m_visibleCellRect; }
    RectI NativeVisibleCellRect() const { return m_nativeVisibleCellRect; }
    /// With the margin.
    bool IsWorldPointWithinScreen(Vector3 worldPoint) const;
    /// They grow whenever it moves, and whenever other cells come into view.
    int TransformVersion() const { return m_transformVersion; }
    int VisibleVersion() const { return m_visibleVersion; }
    Event<RectI, RectI> OnTransformChanged;  // the old cells and the new

 private:
    void OnUpdate() override;
    void OnCameraTransformChanged() override;
    bool TakeSignificantChange();
    RectI CalcScreenRect() const;
    RectI CellsUnder(const RectI& screenRect) const;
    bool IsCellWithinScreen(int x, int y) const;
    void MarkRow(int y, int xMin, int xMax);
    void MarkNewcomers();

    CameraLocation m_savedLocation, m_previous;
    float m_rotationXPrev = 0;
    Rect m_pixels;
    RectI m_screenRect, m_visibleCellRect, m_nativeVisibleCellRect;
    int m_visibleVersion = 0, m_transformVersion = 0;
};

}  // namespace zarn::view
