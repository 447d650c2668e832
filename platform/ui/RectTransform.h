#pragma once
#include <array>

#include "platform/scene/Transform.h"

namespace zarn {

class Canvas;
class CanvasGroup;
class Graphic;
class RectMask;

/// The place of an element of the user interface: a rectangle that hangs on its parent's.
///
/// The anchors are two points of the parent, from (0, 0) at its lower left corner to (1, 1). Where they
/// differ the rectangle stretches with the parent, and SizeDelta is what it is larger. AnchoredPosition leads
/// from the anchors to the pivot, a point of the rectangle itself.
class RectTransform final : public Transform {
 public:
    using Transform::Transform;

    Vector2 AnchorMin() const { return m_anchorMin; }
    Vector2 AnchorMax() const { return m_anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchors(Vector2 both) { SetAnchors(both, both); }
    Vector2 Pivot() const { return m_pivot; }
    void SetPivot(Vector2 pivot);

    Vector2 AnchoredPosition() const { return m_anchoredPosition; }
    void SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const { return m_sizeDelta; }
    void SetSizeDelta(Vector2 delta);

    /// How far the lower left and the upper right corner stand from their anchors.
    Vector2 OffsetMin() const { return m_anchoredPosition - m_sizeDelta * m_pivot; }
    Vector2 OffsetMax() const { return m_anchoredPosition + m_sizeDelta * (Vector2(1) - m_pivot); }
    void SetOffsets(Vector2 min, Vector2 max);
    /// Covers the parent, but for a margin.
    void Fill(float margin = 0);

    Vector2 Size() const { return m_size; }
    /// Makes the rectangle that large, whatever its anchors.
    void SetSize(Vector2 size) { SetSizeDelta(m_sizeDelta + size - m_size); }
    /// The rectangle as seen from its pivot.
    Rect LocalRect() const { return {-m_pivot.x * m_size.x, -m_pivot.y * m_size.y, m_size.x, m_size.y}; }
    /// Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;

    void SetLocalPosition(Vector3 position) override;

    /// The components that matter for drawing and for hits, found once.
    struct Parts {
        zarn::Canvas* Canvas = nullptr;
        CanvasGroup* Group = nullptr;
        zarn::Graphic* Graphic = nullptr;
        RectMask* Mask = nullptr;
    };
    const Parts& GetParts() const;

 protected:
    std::unique_ptr<Transform> MakeSameKind(SceneObject& object) const override;
    void CopyValues(const Transform& original) override;
    void OnParentChanged() override { Place(); }
    void OnComponentsChanged() override { m_partsAreKnown = false; }

 private:
    /// Works out size and local position; children follow when the rectangle is a new one.
    void Place();
    /// Where an anchored position of zero lies, as seen from the parent's pivot.
    Vector2 AnchorPoint() const;

    Vector2 m_anchorMin{0.5f}, m_anchorMax{0.5f}, m_pivot{0.5f};
    Vector2 m_anchoredPosition{0}, m_sizeDelta{100};
    Vector2 m_size{100}, m_placedPivot{0.5f};
    mutable Parts m_parts;
    mutable bool m_partsAreKnown = false;
};

/// The rectangle of an object that is known to have one; any other is an error.
RectTransform& RectOf(const SceneObject& object);
RectTransform& RectOf(const class Component& component);

}  // namespace zarn
