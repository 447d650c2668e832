#include "platform/render/gl/SunView.h"

#include <glm/ext/matrix_clip_space.hpp>

#include "platform/render/Camera.h"

namespace zarn::gl {
namespace {

/// Shadows end this far from the camera, even where it looks at the horizon.
constexpr float kFarthestShadow = 250;
/// Room for hills, and for what stands beside the picture and throws its shadow in.
constexpr float kMargin = 2;
constexpr float kDepthMargin = 30;
/// The map grows in steps and moves by whole texels, so that the edges of shadows do not crawl.
constexpr float kSizeStep = 4;

/// Where the corners of the picture lie on the ground.
std::array<Vector3, 4> GroundCorners(const Camera& camera) {
    const Rect pixels = camera.PixelRect();
    const float farthest = std::min(camera.FarDistance, kFarthestShadow);
    std::array<Vector3, 4> corners;
    for (int i = 0; i < 4; ++i) {
        const Ray ray = camera.ScreenPointToRay(
            {pixels.X + (i & 1 ? pixels.Width : 0), pixels.Y + (i & 2 ? pixels.Height : 0)});
        corners[i] = ray.At(std::min(Plane().Intersect(ray).value_or(farthest), farthest));
    }
    return corners;
}

}  // namespace

SunView SunView::Over(const Camera& camera, Vector3 sunDirection, int shadowMapSize) {
    const bool isOverhead = std::abs(sunDirection.y) > 0.99f;
    const Quaternion toSun = glm::inverse(LookRotation(sunDirection, isOverhead ? kForward : kUp));
    std::array<Vector3, 4> corners = GroundCorners(camera);
    for (Vector3& corner : corners) corner = toSun * corner;
    const Bounds seen = Bounds::Around(corners);

    const float half =
        std::ceil((std::max(seen.Extents.x, seen.Extents.y) + kMargin) / kSizeStep) * kSizeStep;
    const float texel = 2 * half / static_cast<float>(shadowMapSize);
    const Vector2 middle = glm::round(Vector2(seen.Center) / texel) * texel;
    const Matrix projection =
        glm::orthoLH_NO(middle.x - half, middle.x + half, middle.y - half, middle.y + half,
                        seen.Min().z - kDepthMargin, seen.Max().z + kDepthMargin);
    return {projection * glm::mat4_cast(toSun), texel};
}

}  // namespace zarn::gl
