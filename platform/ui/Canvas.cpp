/*
 * Fits canvases to the screen and converts between an element's units, the world and pixels.
 * Canvases enter a shared set when created and leave it when destroyed, and Roots picks and sorts
 * the topmost ones from it. Conversions find the topmost canvas with RootOf and go through its
 * PlacementOf, which handles both screen canvases and those with a Project function.
 */
#include "platform/ui/Canvas.h"

#include <cmath>
#include <unordered_set>

#include "platform/draw/Painter.h"
#include "platform/scene/Scenes.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

/// Searching the scenes for them would mean to visit every soldier's every limb.
std::unordered_set<const Canvas*> g_canvases;

/// The number of its scene, and then which child leads to it from each object above. Survivors come last.
std::vector<int> PathTo(const Canvas* canvas) {
    std::vector<int> path;
    for (const Transform* at = &canvas->GetTransform(); at; at = at->Parent())
        path.push_back(at->SiblingIndex());
    const auto& scenes = Scenes::Current().Loaded();
    // Survivors are not among the loaded scenes, so the search ends at end() and gives the count
    // of scenes, a number above all the others.
    const auto scene = std::ranges::find(scenes, &canvas->Object().GetScene(), &std::unique_ptr<Scene>::get);
    path.push_back(static_cast<int>(scene - scenes.begin()));
    // Collected from the canvas upwards, but compared from the scene downwards: {0, 2, 1} comes
    // before {0, 3}.
    std::ranges::reverse(path);
    return path;
}

bool IsShownScene(const Scene& scene) {
    const Scenes& scenes = Scenes::Current();
    return &scene == &scenes.Survivors() ||
           std::ranges::count(scenes.Loaded(), &scene, &std::unique_ptr<Scene>::get) > 0;
}

}  // namespace

void Canvas::OnCreated() { g_canvases.insert(this); }
void Canvas::OnDestroyed() { g_canvases.erase(this); }

std::vector<const Canvas*> Canvas::Roots() {
    std::vector<const Canvas*> roots;
    for (const Canvas* canvas : g_canvases) {
        const SceneObject& object = canvas->Object();
        if (object.IsActive() && RootOf(object.GetTransform()) == canvas && IsShownScene(object.GetScene()))
            roots.push_back(canvas);
    }
    // The set has no useful order of its own, so the paths decide.
    std::ranges::sort(roots, {}, PathTo);
    return roots;
}

void Canvas::OnEnabled() {
    Screen::Current().Resized.Add(this, &Canvas::Fit);
    // The screen may have changed while the canvas was disabled and not listening.
    Fit();
}

void Canvas::OnDisabled() { Screen::Current().Resized.Remove(this, &Canvas::Fit); }

void Canvas::SetMatchWidthOrHeight(float match) {
    m_match = match;
    Fit();
}

void Canvas::Fit() {
    if (GetTransform().Parent() || Project) return;
    const Vector2 screen = Screen::Current().Size();
    // A screen without an area has no usable logarithm; the canvas keeps its last fit.
    if (screen.x <= 0 || screen.y <= 0) return;
    const Vector2 ratio = glm::log2(screen / ReferenceSize);
    // The mean is taken between logarithms, so doubling and halving weigh the same. On 3840 x 1080
    // with a reference of 1920 x 1080 the ratios are 1 and 0: a match of 0 gives 2 pixels per unit
    // and a canvas of 1920 x 540, a match of 1 gives 1 and 3840 x 1080.
    const float pixelsPerUnit = std::exp2(std::lerp(ratio.x, ratio.y, m_match));
    RectTransform& rect = RectOf(*this);
    rect.SetPivot({0.5f, 0.5f});
    rect.SetAnchoredPosition({0, 0});
    rect.SetSizeDelta(screen / pixelsPerUnit);
    rect.SetLocalScale(Vector3(kHeightInWorld / screen.y * pixelsPerUnit));
}

Vector2 Canvas::WorldToScreen(Vector3 point) const {
    if (Project) return Project(point);
    const Vector2 screen = Screen::Current().Size();
    // The world's origin is the middle of the screen. At a height of 1080, y = 5 gives 5 * 108 +
    // 540 = 1080, the upper edge.
    return Vector2(point) * (screen.y / kHeightInWorld) + screen / 2.0f;
}

Placement Canvas::PlacementOf(const RectTransform& rect) const {
    const Matrix& world = rect.WorldMatrix();
    if (!Project) {
        const float pixels = Screen::Current().Size().y / kHeightInWorld;
        return {Vector2(world[0]) * pixels, Vector2(world[1]) * pixels, WorldToScreen(Vector3(world[3]))};
    }
    // The pivot and the ends of both unit axes are projected, and the differences serve as axes on
    // the screen. Under perspective this is exact only at those points.
    const Vector2 origin = Project(Vector3(world[3]));
    return {Project(Vector3(world[3] + world[0])) - origin, Project(Vector3(world[3] + world[1])) - origin,
            origin};
}

Vector2 Canvas::ScreenToLocal(const RectTransform& rect, Vector2 screenPoint) {
    const Canvas* canvas = RootOf(rect);
    if (!canvas) return Vector2(0);
    const Placement place = canvas->PlacementOf(rect);
    const float extent = place.Right.x * place.Up.y - place.Right.y * place.Up.x;
    // The axes span no area, as with a scale of 0, so no local point can be worked out.
    if (extent == 0) return Vector2(0);
    const Vector2 from = screenPoint - place.Origin;
    // Solves the placement backwards. With Right (2, 0), Up (0, 2) and from (10, 6), the extent is
    // 4 and the result (20, 12) / 4 = (5, 3).
    return Vector2(from.x * place.Up.y - from.y * place.Up.x,
                   place.Right.x * from.y - place.Right.y * from.x) /
           extent;
}

Vector2 Canvas::LocalToScreen(const RectTransform& rect, Vector2 local) {
    const Canvas* canvas = RootOf(rect);
    return canvas ? canvas->PlacementOf(rect)(local) : Vector2(0);
}

Canvas* Canvas::RootOf(const Transform& place) {
    Canvas* topmost = nullptr;
    for (const Transform* at = &place; at; at = at->Parent()) {
        const auto* rect = dynamic_cast<const RectTransform*>(at);
        // No early end here: a higher canvas replaces the one found before.
        if (rect && rect->GetParts().Canvas) topmost = rect->GetParts().Canvas;
    }
    return topmost;
}

bool CanvasGroup::IsInteractable(const Transform& place) {
    for (const Transform* at = &place; at; at = at->Parent()) {
        const auto* rect = dynamic_cast<const RectTransform*>(at);
        const CanvasGroup* group = rect ? rect->GetParts().Group : nullptr;
        // A disabled group is passed over entirely, including its IgnoresParentGroups.
        if (!group || !group->IsEnabled()) continue;
        if (!group->Interactable) return false;
        // Comes after the group's own setting, so a group that ignores its parents can still
        // forbid use itself.
        if (group->IgnoresParentGroups) break;
    }
    return true;
}

}  // namespace zarn
