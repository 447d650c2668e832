#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/draw/Painter.h"
#include "platform/math/Geometry.h"
#include "platform/scene/NotCopied.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

class DrawList;

/// Looks along the forward direction of its object. Screen points are pixels from the lower left corner.
class Camera final : public Component {
 public:
    /// From the lower to the upper edge of the picture, in degrees.
    float FieldOfView = 60;
    float NearDistance = 0.3f, FarDistance = 1000;
    /// Without perspective the picture is twice OrthographicSize high.
    bool IsOrthographic = false;
    float OrthographicSize = 5;
    /// The part of the screen that it fills, from 0 to 1.
    Rect Viewport{0, 0, 1, 1};

    int CullingMask = -1;  // the layers that it sees
    float Depth = 0;       // lower ones are drawn first
    Color Background{0.19f, 0.3f, 0.47f, 1};
    bool ClearsBackground = true;
    /// Draws into this picture instead of onto the screen.
    std::shared_ptr<Picture> Target;

    /// Kept for those who set them: no shader here needs a pass of depths.
    bool SortsByDistance = true, HasDepthTexture = false;
    std::string ReplacementShader, ReplacementTag;

    /// The pixels that it fills.
    Rect PixelRect() const;
    float Aspect() const { return PixelRect().Width / PixelRect().Height; }

    /// The ray from the near plane through a screen point.
    Ray ScreenPointToRay(Vector2 point) const;
    /// The third value is how far ahead of the camera the point lies; behind the camera it is negative.
    Vector3 WorldToScreenPoint(Vector3 point) const;
    Vector3 ScreenToWorldPoint(Vector3 point) const;
    /// From the world to the camera's own space, and from there to the cube that OpenGL draws.
    Matrix ViewMatrix() const;
    Matrix Projection() const;

    /// Whether any part of the box may be in the picture.
    bool Sees(const Bounds& box) const;
    bool SeesLayer(int layer) const { return (CullingMask >> layer & 1) != 0; }

    /// Has the renderers that it sees add what they show.
    void Collect(DrawList& list) const;
    /// Draws what it sees into its target, or else onto the screen.
    void Draw(Painter& screen);
    /// Draws into its target, or else straight into the window.
    void DrawIntoWindow();

    /// The cameras that are enabled, on active objects, in the order in which they draw.
    static std::vector<Camera*> All();
    /// The one of them whose object has the tag "MainCamera"; null when there is none.
    static Camera* Main();
    /// Whether one of them has the box in view. Where there is no camera at all everything counts as seen.
    static bool IsSeen(const Bounds& box, int layer);
    /// Lets all of them draw.
    static void DrawAll(Painter& screen);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;

 private:
    /// Half of the picture's size at a distance ahead.
    Vector2 HalfSizeAt(float distance) const;
    /// As seen from the camera: to the right, up and ahead.
    Vector3 ToView(Vector3 world) const;
    Vector3 ToWorld(Vector3 view) const;
    Vector2 ViewToScreen(Vector3 view) const;
    void DrawIntoTarget();
};

}  // namespace zarn
