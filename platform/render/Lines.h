#pragma once
#include <deque>
#include <vector>

#include "platform/math/Curve.h"
#include "platform/render/Renderer.h"

namespace zarn {

/// Shows a line through points.
class LineRenderer final : public Renderer {
 public:
    std::vector<Vector3> Points;
    bool UsesWorldSpace = true;  // else the points count from the object
    float StartWidth = 0.1f, EndWidth = 0.1f;
    Color StartColor, EndColor;

    Bounds WorldBounds() const override;
    void Draw(const Camera& camera, DrawList& list) override;

 private:
    std::vector<Vector3> WorldPoints() const;
};

/// Shows the way that its object has come.
class TrailRenderer final : public Renderer {
 public:
    /// How long a point of the trail is seen, in seconds; below 0 there is no trail.
    float Time = 5;
    float StartWidth = 0.1f, EndWidth = 0.1f;
    /// From the object to the end of the trail.
    Gradient Colors;
    bool IsEmitting = true;
    float MinVertexDistance = 0.1f;

    void Clear() { m_points.clear(); }
    int PointCount() const { return static_cast<int>(m_points.size()); }

    Bounds WorldBounds() const override;
    void Draw(const Camera& camera, DrawList& list) override;

 protected:
    void OnLateUpdate() override;
    void OnDisabled() override;

 private:
    struct Point {
        Vector3 Place;
        Seconds Made;
    };
    NotCopied<std::deque<Point>> m_points;  // the oldest first
};

}  // namespace zarn
