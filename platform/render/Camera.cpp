#include "platform/render/Camera.h"

#include "platform/render/Renderer.h"
#include "platform/values/Failures.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

std::vector<Camera*> g_cameras;

}  // namespace

void Camera::OnEnabled() { g_cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(g_cameras, this); }

std::vector<Camera*> Camera::All() {
    std::vector<Camera*> cameras = g_cameras;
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

Vector2 Camera::ViewToScreen(Vector3 view) const {
    const Rect pixels = PixelRect();
    return pixels.Center() + Vector2(view) / HalfSizeAt(view.z) * Vector2(pixels.Width, pixels.Height) * 0.5f;
}

Vector3 Camera::WorldToScreenPoint(Vector3 point) const {
    const Vector3 view = ToView(point);
    return {ViewToScreen(view), view.z};
}

Vector3 Camera::ScreenToWorldPoint(Vector3 point) const {
    const Rect pixels = PixelRect();
    const Vector2 part = (Vector2(point) - pixels.Center()) / (Vector2(pixels.Width, pixels.Height) * 0.5f);
    return ToWorld({part * HalfSizeAt(point.z), point.z});
}

Ray Camera::ScreenPointToRay(Vector2 point) const {
    const Vector3 origin = ScreenToWorldPoint({point, NearDistance});
    return {origin, IsOrthographic ? GetTransform().Forward()
                                   : glm::normalize(ScreenToWorldPoint({point, NearDistance + 1}) - origin)};
}

std::vector<Vector2> Camera::ProjectPolygon(std::span<const Vector3> corners) const {
    std::vector<Vector2> points;
    if (corners.empty()) return points;
    Vector3 last = ToView(corners.back());
    for (const Vector3& corner : corners) {
        const Vector3 view = ToView(corner);
        const float before = last.z - NearDistance, here = view.z - NearDistance;
        if ((before < 0) != (here < 0)) {
            Vector3 edge = Mix(last, view, before / (before - here));
            edge.z = NearDistance;
            points.push_back(ViewToScreen(edge));
        }
        if (here >= 0) points.push_back(ViewToScreen(view));
        last = view;
    }
    return points;
}

bool Camera::Sees(const Bounds& box) const {
    const Quaternion rotation = GetTransform().Rotation();
    const Vector3 center = ToView(box.Center);
    // How far the box reaches along a direction of the view.
    const auto reach = [&](Vector3 direction) {
        return glm::dot(glm::abs(rotation * direction), box.Extents);
    };
    if (center.z + reach(kForward) < NearDistance || center.z - reach(kForward) > FarDistance) return false;

    const Vector2 half = HalfSizeAt(1);
    for (int axis = 0; axis < 2; ++axis) {
        for (const float side : {-1.0f, 1.0f}) {
            // Everything in the picture lies before this plane through the camera, or beside it.
            Vector3 inwards(0);
            inwards[axis] = -side;
            if (!IsOrthographic) inwards.z = half[axis];
            const float room = IsOrthographic ? half[axis] : 0;
            if (glm::dot(center, inwards) + room + reach(inwards) < 0) return false;
        }
    }
    return true;
}

void Camera::Draw(Painter& screen) {
    if (!Target) return DrawScene(screen);
    Painter painter(*Target);
    DrawScene(painter);
}

void Camera::DrawScene(Painter& painter) {
    const Rect pixels = PixelRect();
    painter.SetClip(pixels);
    if (ClearsBackground) painter.FillRect(pixels, Background.WithAlpha(1));

    // What reaches farther away is drawn first, so the ground comes before what stands on it.
    struct Seen {
        Renderer* What;
        float Distance;
    };
    const Vector3 ahead = glm::abs(GetTransform().Forward());
    std::vector<Seen> seen;
    for (Renderer* renderer : Renderer::All()) {
        const Bounds box = renderer->WorldBounds();
        if (!SeesLayer(renderer->Object().Layer) || !Sees(box)) continue;
        seen.push_back({renderer, ToView(box.Center).z + glm::dot(ahead, box.Extents)});
    }
    std::ranges::stable_sort(seen, [](const Seen& one, const Seen& other) {
        const auto order = [](const Seen& s) {
            return std::tuple(s.What->SortingLayer, s.What->SortingOrder, -s.Distance);
        };
        return order(one) < order(other);
    });
    for (const Seen& one : seen) Guarded("A renderer failed", [&] { one.What->Draw(*this, painter); });
    Rendered.RaiseGuarded("Drawing after a camera failed", painter);
    painter.ResetClip();
}

void Camera::DrawAll(Painter& screen) {
    for (Camera* camera : All()) camera->Draw(screen);
}

}  // namespace zarn
