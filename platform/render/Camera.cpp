/*
 * Keeps the enabled cameras in a list and turns a camera's place and lens into matrices, pixel
 * rectangles and conversions between world, view and screen. View space has the camera at its
 * origin and z pointing forwards; HalfSizeAt links it to pixels for both kinds of projection.
 * Collect lets the renderers on a seen layer and within the frustum draw into the list. The
 * picture goes to the camera's target if it has one, else to the screen or window.
 */
#include "platform/render/Camera.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>

#include "platform/render/Graphics.h"
#include "platform/render/Renderer.h"
#include "platform/values/Failures.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

std::vector<Camera*> g_cameras;

/// How far beside the picture something may stand and still throw its shadow in.
constexpr float kReachOfShadows = 2;

/// The six planes around what a camera sees.
class Frustum {
 public:
    // A point is in the picture when its clip x, y and z lie between -w and w, so the last row
    // plus or minus another gives a plane that is positive inside. This fits the -1 to 1 depth
    // range of Projection; another range would need another near plane.
    explicit Frustum(const Camera& camera) {
        const Matrix rows = glm::transpose(camera.Projection() * camera.ViewMatrix());
        for (int axis = 0; axis < 3; ++axis) {
            m_planes[2 * axis] = rows[3] + rows[axis];
            m_planes[2 * axis + 1] = rows[3] - rows[axis];
        }
    }

    // Takes the corner that reaches farthest inwards for each plane: a centre at -1 with a reach
    // of 2 still touches. A box near an edge of the frustum can pass although it is outside, but
    // no visible one is lost.
    bool Touches(const Bounds& box) const {
        return std::ranges::all_of(m_planes, [&box](const Vector4& plane) {
            const Vector3 inwards(plane);
            return glm::dot(inwards, box.Center) + plane.w + glm::dot(glm::abs(inwards), box.Extents) >= 0;
        });
    }

 private:
    std::array<Vector4, 6> m_planes;
};

template <class T>
void Prefetch(const T& object) {
    constexpr std::size_t kCacheLine = 64;
    const auto* const bytes = reinterpret_cast<const char*>(&object);
    for (std::size_t at = 0; at < sizeof(T); at += kCacheLine) __builtin_prefetch(bytes + at);
    // The object need not start on a cache line, so its last byte can lie one line beyond those
    // asked for above.
    __builtin_prefetch(bytes + sizeof(T) - 1);
}

/// With thousands of renderers, waiting for memory is most of the work. So what the coming ones will need is
/// asked for early: first the renderer, which tells where its object and its values are, and then the
/// object's place.
void PrefetchComing(std::span<Renderer* const> coming) {
    // The renderer 9 places ahead is asked for now, its object and values 3 steps later and its
    // transform 3 steps after that, so the memory that holds each address has had time to arrive.
    constexpr std::size_t kStep = 3;
    if (coming.size() <= 3 * kStep) return;
    Prefetch(*coming[3 * kStep]);
    Prefetch(coming[2 * kStep]->Object());
    coming[2 * kStep]->PropertyBlock.Prefetch();
    __builtin_prefetch(coming[2 * kStep]->SharedMaterials.data());
    Prefetch(coming[kStep]->GetTransform());
}

}  // namespace

void Camera::OnEnabled() { g_cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(g_cameras, this); }

std::vector<Camera*> Camera::All() {
    std::vector<Camera*> cameras = g_cameras;
    // The sort is stable, so cameras of equal depth are drawn in the order in which they were
    // enabled.
    std::ranges::stable_sort(cameras, {}, &Camera::Depth);
    return cameras;
}

Camera* Camera::Main() {
    const auto found =
        std::ranges::find(g_cameras, "MainCamera",
                          [](const Camera* camera) -> const std::string& { return camera->Object().Tag; });
    return found == g_cameras.end() ? nullptr : *found;
}

bool Camera::IsSeen(const Bounds& box, int layer) {
    return g_cameras.empty() || std::ranges::any_of(g_cameras, [&](const Camera* camera) {
               return camera->SeesLayer(layer) && camera->Sees(box);
           });
}

Rect Camera::PixelRect() const {
    const Vector2 size = Target ? Vector2(Target->Width(), Target->Height()) : Screen::Current().Size();
    return {Viewport.X * size.x, Viewport.Y * size.y, Viewport.Width * size.x, Viewport.Height * size.y};
}

// The field of view is the vertical angle: at 90 degrees and distance 2, half the height is 2, and
// the width follows from the aspect.
Vector2 Camera::HalfSizeAt(float distance) const {
    const float height =
        IsOrthographic ? OrthographicSize : distance * std::tan(FieldOfView * kDegreesToRadians / 2);
    return {height * Aspect(), height};
}

Vector3 Camera::ToView(Vector3 world) const {
    return glm::inverse(GetTransform().Rotation()) * (world - GetTransform().Position());
}

Vector3 Camera::ToWorld(Vector3 view) const {
    return GetTransform().Position() + GetTransform().Rotation() * view;
}

// Dividing by the half size gives -1 to 1 across the picture: x = 2 of 4 in a picture from 0 to
// 800 lands at 400 + 0.5 * 400 = 600.
Vector2 Camera::ViewToScreen(Vector3 view) const {
    const Rect pixels = PixelRect();
    return pixels.Center() + Vector2(view) / HalfSizeAt(view.z) * Vector2(pixels.Width, pixels.Height) * 0.5f;
}

// A negative z tells that the point is behind the camera; in perspective its x and y are then
// mirrored.
Vector3 Camera::WorldToScreenPoint(Vector3 point) const {
    const Vector3 view = ToView(point);
    return {ViewToScreen(view), view.z};
}

Vector3 Camera::ScreenToWorldPoint(Vector3 point) const {
    const Rect pixels = PixelRect();
    const Vector2 part = (Vector2(point) - pixels.Center()) / (Vector2(pixels.Width, pixels.Height) * 0.5f);
    return ToWorld({part * HalfSizeAt(point.z), point.z});
}

// In perspective, two depths under the same pixel give the direction; in an orthographic picture
// all rays run parallel.
Ray Camera::ScreenPointToRay(Vector2 point) const {
    const Vector3 origin = ScreenToWorldPoint({point, NearDistance});
    return {origin, IsOrthographic ? GetTransform().Forward()
                                   : glm::normalize(ScreenToWorldPoint({point, NearDistance + 1}) - origin)};
}

Matrix Camera::ViewMatrix() const {
    // The translation acts on a point first and the turn second, as in ToView; both leave out the
    // object's scale.
    return glm::translate(glm::mat4_cast(glm::inverse(GetTransform().Rotation())),
                          -GetTransform().Position());
}

Matrix Camera::Projection() const {
    const Vector2 half = HalfSizeAt(NearDistance);
    return IsOrthographic ? glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, NearDistance, FarDistance)
                          : glm::frustumLH_NO(-half.x, half.x, -half.y, half.y, NearDistance, FarDistance);
}

bool Camera::Sees(const Bounds& box) const { return Frustum(*this).Touches(box); }

void Camera::Collect(DrawList& list) const {
    const Frustum frustum(*this);
    for (std::span coming = Renderer::All(); !coming.empty(); coming = coming.subspan(1)) {
        PrefetchComing(coming);
        Renderer& renderer = *coming.front();
        if (!SeesLayer(renderer.Object().Layer)) continue;
        Guarded("A renderer failed", [&] {
            Bounds box = renderer.WorldBounds();
            if (renderer.CastsShadows) box.Extents += kReachOfShadows;
            if (frustum.Touches(box)) renderer.Draw(*this, list);
        });
    }
}

void Camera::Draw(Painter& screen) {
    Target ? DrawIntoTarget() : screen.DrawPicture(Graphics::Render(*this), PixelRect());
}

void Camera::DrawIntoWindow() { Target ? DrawIntoTarget() : Graphics::RenderIntoWindow(*this); }

void Camera::DrawIntoTarget() { Painter(*Target).DrawPicture(Graphics::Render(*this), PixelRect()); }

void Camera::DrawAll(Painter& screen) {
    for (Camera* camera : All()) camera->Draw(screen);
}

}  // namespace zarn
