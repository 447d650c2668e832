#include "platform/ui/RectTransform.h"

#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    m_anchorMin = min;
    m_anchorMax = max;
    Place();
}

void RectTransform::SetPivot(Vector2 pivot) {
    m_pivot = pivot;
    Place();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    m_anchoredPosition = position;
    Place();
}

void RectTransform::SetSizeDelta(Vector2 delta) {
    m_sizeDelta = delta;
    Place();
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    m_sizeDelta = max - min;
    m_anchoredPosition = min + m_sizeDelta * m_pivot;
    Place();
}

void RectTransform::Fill(float margin) {
    m_anchorMin = Vector2(0);
    m_anchorMax = Vector2(1);
    SetOffsets(Vector2(margin), Vector2(-margin));
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    const Rect rect = LocalRect();
    const float right = rect.X + rect.Width, top = rect.Y + rect.Height;
    return {TransformPoint({rect.X, rect.Y, 0}), TransformPoint({rect.X, top, 0}),
            TransformPoint({right, top, 0}), TransformPoint({right, rect.Y, 0})};
}

Vector2 RectTransform::AnchorPoint() const {
    const auto* parent = dynamic_cast<const RectTransform*>(Parent());
    if (!parent) return Vector2(0);
    return (glm::mix(m_anchorMin, m_anchorMax, m_pivot) - parent->m_pivot) * parent->m_size;
}

void RectTransform::Place() {
    const auto* parent = dynamic_cast<const RectTransform*>(Parent());
    const Vector2 around = parent ? parent->m_size : Vector2(0);
    const Vector2 size = m_sizeDelta + around * (m_anchorMax - m_anchorMin);
    const Vector2 position = m_anchoredPosition + AnchorPoint();
    if (position != Vector2(LocalPosition())) {
        Transform::SetLocalPosition(Vector3(position, LocalPosition().z));
    }

    if (size == m_size && m_pivot == m_placedPivot) return;
    m_size = size;
    m_placedPivot = m_pivot;
    for (int i = 0; i < ChildCount(); ++i) {
        if (auto* child = dynamic_cast<RectTransform*>(&Child(i))) child->Place();
    }
}

void RectTransform::SetLocalPosition(Vector3 position) {
    m_anchoredPosition = Vector2(position) - AnchorPoint();
    Transform::SetLocalPosition(position);
}

std::unique_ptr<Transform> RectTransform::MakeSameKind(SceneObject& object) const {
    return std::make_unique<RectTransform>(object);
}

void RectTransform::CopyValues(const Transform& original) {
    Transform::CopyValues(original);
    const auto& rect = static_cast<const RectTransform&>(original);
    m_anchorMin = rect.m_anchorMin;
    m_anchorMax = rect.m_anchorMax;
    m_pivot = rect.m_pivot;
    m_anchoredPosition = rect.m_anchoredPosition;
    m_sizeDelta = rect.m_sizeDelta;
    m_size = rect.m_size;
    m_placedPivot = rect.m_placedPivot;
}

const RectTransform::Parts& RectTransform::GetParts() const {
    if (!m_partsAreKnown) {
        m_partsAreKnown = true;
        m_parts = {Object().GetComponent<Canvas>(), Object().GetComponent<CanvasGroup>(),
                   Object().GetComponent<Graphic>(), Object().GetComponent<RectMask>()};
    }
    return m_parts;
}

RectTransform& RectOf(const SceneObject& object) {
    auto* rect = dynamic_cast<RectTransform*>(&object.GetTransform());
    if (!rect) throw InvalidCastException("'" + object.Name + "' is no element of the user interface");
    return *rect;
}

RectTransform& RectOf(const Component& component) { return RectOf(component.Object()); }

}  // namespace zarn
