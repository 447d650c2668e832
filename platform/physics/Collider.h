#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "platform/math/Geometry.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

class Collider;

struct RayHit {
    Vector3 Point{0}, Normal{kUp};
    float Distance = 0;
    Collider* Body = nullptr;
};

/// A shape that rays hit. It stands where its object stands, and is turned and scaled with it.
class Collider : public Component {
 public:
    /// The box in the world around the shape.
    Bounds WorldBounds() const { return LocalBounds().Transformed(GetTransform().WorldMatrix()); }
    /// A ray against this collider alone, whether it is enabled or not.
    std::optional<RayHit> CastRay(const Ray& ray, float distance) const;
    /// The point of the shape that is nearest to a point in the world; the point itself inside it.
    Vector3 ClosestPoint(Vector3 point) const;

 protected:
    struct LocalHit {
        float Distance;
        Vector3 Normal;
    };

    void OnEnabled() override;
    void OnDisabled() override;

    virtual Bounds LocalBounds() const = 0;
    /// The ray's direction may have any length; distances count in it.
    virtual std::optional<LocalHit> HitLocally(const Ray& ray) const = 0;
    virtual Vector3 ClosestLocalPoint(Vector3 point) const { return LocalBounds().ClosestPoint(point); }
};

class BoxCollider final : public Collider {
 public:
    Vector3 Center{0}, Size{1};

 private:
    Bounds LocalBounds() const override { return {Center, Size * 0.5f}; }
    std::optional<LocalHit> HitLocally(const Ray& ray) const override;
};

class SphereCollider final : public Collider {
 public:
    Vector3 Center{0};
    float Radius = 0.5f;

 private:
    Bounds LocalBounds() const override { return {Center, Vector3(Radius)}; }
    std::optional<LocalHit> HitLocally(const Ray& ray) const override;
    Vector3 ClosestLocalPoint(Vector3 point) const override;
};

/// Triangles, hit from the side from which their corners run clockwise. They are kept by the squares of the
/// ground that they stand over, so a ray onto a whole landscape tries only a few. Copies share them.
class MeshCollider final : public Collider {
 public:
    void SetTriangles(std::vector<Vector3> vertices, std::vector<int> corners);

 private:
    class Surface;

    Bounds LocalBounds() const override;
    std::optional<LocalHit> HitLocally(const Ray& ray) const override;

    std::shared_ptr<const Surface> m_surface;
};

}  // namespace zarn
