#pragma once
#include <limits>
#include <optional>

#include "platform/physics/Collider.h"
#include "platform/tasks/Clock.h"

// Rays against colliders. Nothing is simulated: there are no bodies, forces or contacts.

namespace zarn {

inline constexpr float kUnlimited = std::numeric_limits<float>::infinity();
inline constexpr int kAllLayers = -1;

/// How long a step of physics lasts, for those who wait for steps.
inline constexpr Seconds kPhysicsStep{0.02};

/// The nearest hit on the colliders that are enabled, on active objects, and whose layer is in the mask.
std::optional<RayHit> CastRay(const Ray& ray, int layerMask = kAllLayers, float distance = kUnlimited);
/// A hit for each of those colliders that the ray comes upon, the nearest first.
std::vector<RayHit> CastRayAll(const Ray& ray, int layerMask = kAllLayers, float distance = kUnlimited);

}  // namespace zarn
