/*
 * Finds where rays meet colliders. Enabled colliders enter a shared registry, which sorts them by
 * layer for the casts. A cast visits the layers of its mask, drops colliders whose world box the
 * ray misses or reaches too late, and hands the rest to Collider::CastRay. That takes the ray into
 * the shape's own space, asks HitLocally and brings the hit back to the world. The registry holds
 * plain pointers, so OnDisabled must run before a collider goes away.
 */
#include "platform/physics/Collider.h"

#include "platform/physics/Physics.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

/// Those that are enabled, on active objects. A ray for the ground need not look at thousands of trees, so
/// they stand by the layers that their objects had when the colliders last came or went, or the frame began.
class Colliders {
 public:
    void Add(Collider& collider) {
        m_all.push_back(&collider);
        m_sortedInFrame.reset();
    }
    void Remove(Collider& collider) {
        std::erase(m_all, &collider);
        // The layer lists still hold the pointer; this has them rebuilt before the next cast reads
        // them.
        m_sortedInFrame.reset();
    }

    template <class Action>
    void ForEach(int layerMask, const Action& action) {
        SortByLayer();
        for (int layer = 0; layer < kLayers; ++layer) {
            if (layerMask >> layer & 1) std::ranges::for_each(m_byLayer[layer], action);
        }
    }

 private:
    static constexpr int kLayers = 32;

    void SortByLayer() {
        // Without a frame loop the lists are rebuilt for each cast. With one, a layer changed
        // after a frame's first cast counts from the next frame, unless colliders come or go
        // earlier.
        if (FrameLoop::Exists() && m_sortedInFrame == FrameLoop::Current().FrameCount()) return;
        for (auto& layer : m_byLayer) layer.clear();
        for (const Collider* collider : m_all)
            m_byLayer[collider->Object().Layer % kLayers].push_back(collider);
        if (FrameLoop::Exists()) m_sortedInFrame = FrameLoop::Current().FrameCount();
    }

    std::vector<const Collider*> m_all;
    std::array<std::vector<const Collider*>, kLayers> m_byLayer;
    std::optional<int> m_sortedInFrame;
} g_colliders;

std::optional<RayHit> Hit(const Collider& collider, const Ray& ray, float distance) {
    const std::optional<float> reach = collider.WorldBounds().Intersect(ray);
    return reach && *reach <= distance ? collider.CastRay(ray, distance) : std::nullopt;
}

/// Where a ray comes upon a sphere from outside.
std::optional<float> HitSphere(const Ray& ray, Vector3 center, float radius) {
    const Vector3 from = ray.Origin - center;
    // Solves a * t * t + 2 * b * t + c = 0. From 5 above the center of a sphere of radius 1,
    // straight down: a = 1, b = -5, c = 24, root = 1, so t = 4.
    const float a = glm::dot(ray.Direction, ray.Direction), b = glm::dot(from, ray.Direction);
    const float c = glm::dot(from, from) - radius * radius, root = b * b - a * c;
    // Starting inside or on the sphere, heading away, or passing by. A zero direction gives b = 0
    // and leaves here, before the division by a.
    if (c <= 0 || b >= 0 || root < 0) return std::nullopt;
    return (-b - std::sqrt(root)) / a;
}

}  // namespace

std::optional<RayHit> CastRay(const Ray& ray, int layerMask, float distance) {
    std::optional<RayHit> nearest;
    g_colliders.ForEach(layerMask, [&](const Collider* collider) {
        // Each hit shortens the reach for the colliders after it. At equal distances the one
        // visited last wins.
        if (const auto hit = Hit(*collider, ray, nearest ? nearest->Distance : distance)) nearest = hit;
    });
    return nearest;
}

std::vector<RayHit> CastRayAll(const Ray& ray, int layerMask, float distance) {
    std::vector<RayHit> hits;
    g_colliders.ForEach(layerMask, [&](const Collider* collider) {
        if (const auto hit = Hit(*collider, ray, distance)) hits.push_back(*hit);
    });
    std::ranges::stable_sort(hits, {}, &RayHit::Distance);
    return hits;
}

void Collider::OnEnabled() { g_colliders.Add(*this); }
void Collider::OnDisabled() { g_colliders.Remove(*this); }

std::optional<RayHit> Collider::CastRay(const Ray& ray, float distance) const {
    const Matrix& world = GetTransform().WorldMatrix();
    if (ray.Direction == Vector3(0) || glm::determinant(world) == 0) return std::nullopt;
    const Matrix local = glm::inverse(world);
    // The direction is not normalized, so distances mean the same in both spaces: at scale 2 a
    // unit direction becomes 0.5 long, and 3 local units still count as 6.
    const auto hit =
        HitLocally({Vector3(local * Vector4(ray.Origin, 1)), Vector3(local * Vector4(ray.Direction, 0))});
    if (!hit || hit->Distance > distance) return std::nullopt;
    // The inverse transpose keeps the normal upright on the surface under uneven scale. Shapes may
    // return normals of any length.
    const Vector3 normal = glm::normalize(Vector3(glm::transpose(local) * Vector4(hit->Normal, 0)));
    return RayHit{ray.At(hit->Distance), normal, hit->Distance, const_cast<Collider*>(this)};
}

Vector3 Collider::ClosestPoint(Vector3 point) const {
    const Transform& place = GetTransform();
    // An object scaled flat has no inverse to go through, so its position stands in.
    if (glm::determinant(place.WorldMatrix()) == 0) return place.Position();
    return place.TransformPoint(ClosestLocalPoint(place.InverseTransformPoint(point)));
}

std::optional<Collider::LocalHit> BoxCollider::HitLocally(const Ray& ray) const {
    const Bounds box = LocalBounds();
    const std::optional<float> distance = box.Intersect(ray);
    if (!distance || *distance == 0) return std::nullopt;
    // The side that was hit is the one on which the point lies, of those that face the ray.
    const Vector3 from = ray.At(*distance) - box.Center, gaps = glm::abs(glm::abs(from) - box.Extents);
    int side = -1;
    for (int axis = 0; axis < 3; ++axis) {
        // The ray leaves through this side or runs along it, so it cannot have entered there.
        if (ray.Direction[axis] == 0 || ray.Direction[axis] * from[axis] > 0) continue;
        if (side < 0 || gaps[axis] < gaps[side]) side = axis;
    }
    if (side < 0) return std::nullopt;
    Vector3 normal(0);
    normal[side] = ray.Direction[side] > 0 ? -1.0f : 1.0f;
    return LocalHit{*distance, normal};
}

std::optional<Collider::LocalHit> SphereCollider::HitLocally(const Ray& ray) const {
    const auto distance = HitSphere(ray, Center, Radius);
    if (!distance) return std::nullopt;
    return LocalHit{*distance, ray.At(*distance) - Center};
}

Vector3 SphereCollider::ClosestLocalPoint(Vector3 point) const {
    const float distance = glm::distance(point, Center);
    // A point at the center returns before the division by its zero distance.
    return distance <= Radius ? point : Center + (point - Center) * (Radius / distance);
}

}  // namespace zarn
