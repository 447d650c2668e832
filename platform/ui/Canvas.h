#pragma once
#include <functional>
#include <vector>

#include "platform/reactive/Event.h"
#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace zarn {

struct Placement;

/// Shows the elements below it on the screen. A canvas at the root covers the whole screen; one below another
/// lets its elements be drawn earlier or later than the rest, and then also while those above it are
/// disabled.
///
/// In the world a canvas of the screen is 10 units high and stands around the origin.
class Canvas final : public Component {
 public:
    static constexpr float kHeightInWorld = 10;

    /// Canvases are drawn in this order, equal ones in the order of the scene.
    int SortOrder = 0;
    /// Whether a canvas below another follows its own SortOrder.
    bool OverridesSorting = false;

    /// The size of the canvas in its own units on a screen of the same shape.
    Vector2 ReferenceSize{1920, 1080};
    /// On other shapes: 0 keeps the width, 1 the height, and values between them a mean.
    float MatchWidthOrHeight() const { return m_match; }
    void SetMatchWidthOrHeight(float match);
    /// Adapts the canvas to the screen now.
    void Fit();

    /// Where points of the world are seen, for a canvas that stands among the things of the world. Without it
    /// the canvas belongs to the screen.
    std::function<Vector2(Vector3)> Project;

    Vector2 WorldToScreen(Vector3 point) const;
    /// The screen point as seen from the element's pivot.
    static Vector2 ScreenToLocal(const RectTransform& rect, Vector2 screenPoint);
    static Vector2 LocalToScreen(const RectTransform& rect, Vector2 local);
    /// From the element's own units to pixels of the screen.
    Placement PlacementOf(const RectTransform& rect) const;

    /// The highest canvas on the object or above it; null when there is none.
    static Canvas* RootOf(const Transform& place);
    /// Those on active objects that have none above them, enabled or not, in the order of the scenes.
    static std::vector<const Canvas*> Roots();

 protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

 private:
    float m_match = 0;
};

/// Settings for an element and everything below it.
class CanvasGroup final : public Component {
 public:
    float Alpha = 1;
    /// Whether sliders, toggles and input fields can be used.
    bool Interactable = true;
    bool BlocksHits = true;
    bool IgnoresParentGroups = false;

    /// What all groups on and above the element say together.
    static bool IsInteractable(const Transform& place);
};

/// Hides what lies outside the element's rectangle, and keeps pointers from it.
class RectMask final : public Component {
 public:
    /// Over what height things fade out towards the upper and the lower edge.
    float SoftTop = 0, SoftBottom = 0;
};

}  // namespace zarn
