#include "platform/scene/Transform.h"

#include <algorithm>

#include "platform/scene/Scenes.h"

namespace zarn {

void Transform::SetLocal(const LocalPlace& place) {
    SetLocalPosition(place.Position);
    SetLocalRotation(place.Rotation);
    SetLocalScale(place.Scale);
}

void Transform::SetLocalPosition(Vector3 position) {
    if (std::exchange(m_local.Position, position) != position) Moved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    if (std::exchange(m_local.Rotation, rotation) != rotation) Moved();
}

void Transform::SetLocalScale(Vector3 scale) {
    if (std::exchange(m_local.Scale, scale) != scale) Moved();
}

Quaternion Transform::Rotation() const {
    return m_parent ? m_parent->Rotation() * m_local.Rotation : m_local.Rotation;
}

Vector3 Transform::LossyScale() const {
    return m_parent ? m_parent->LossyScale() * m_local.Scale : m_local.Scale;
}

void Transform::SetPosition(Vector3 position) {
    SetLocalPosition(m_parent ? m_parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
    SetLocalRotation(m_parent ? glm::inverse(m_parent->Rotation()) * rotation : rotation);
}

std::unique_ptr<Transform> Transform::MakeSameKind(SceneObject& object) const {
    return std::make_unique<Transform>(object);
}

void Transform::CopyValues(const Transform& original) { m_local = original.m_local; }

const Matrix& Transform::WorldMatrix() const {
    if (!m_worldIsKnown) {
        const Matrix local = m_local.ToMatrix();
        m_world = m_parent ? m_parent->WorldMatrix() * local : local;
        m_worldIsKnown = true;
    }
    return m_world;
}

void Transform::Moved() {
    // What stands below an object with unknown world values has none either.
    if (!std::exchange(m_worldIsKnown, false)) return;
    for (const auto& child : m_children) child->GetTransform().Moved();
}

std::vector<std::shared_ptr<SceneObject>>& Transform::Siblings() const {
    return m_parent ? m_parent->m_children : m_object.GetScene().m_roots;
}

void Transform::SetParent(Transform* parent, bool worldPositionStays) {
    if (parent && parent->IsChildOf(*this)) {
        throw InvalidOperationException("An object cannot be put below itself");
    }
    const Vector3 position = Position(), scale = LossyScale();
    const Quaternion rotation = Rotation();

    auto& from = Siblings();
    const std::shared_ptr<SceneObject> self = m_object.shared_from_this();
    std::erase(from, self);
    m_parent = parent;
    if (parent) m_object.EnterScene(parent->m_object.GetScene());
    Siblings().push_back(self);
    m_worldIsKnown = true;
    Moved();
    OnParentChanged();

    if (worldPositionStays) {
        SetPosition(position);
        SetRotation(rotation);
        const Vector3 above = parent ? parent->LossyScale() : Vector3(1);
        for (int axis = 0; axis < 3; ++axis)
            m_local.Scale[axis] = above[axis] == 0 ? 0 : scale[axis] / above[axis];
        Moved();
    }
    m_object.UpdateActive();
}

Transform& Transform::Child(int index) const {
    if (index < 0 || index >= ChildCount()) throw IndexOutOfRangeException("The object has no such child");
    return m_children[index]->GetTransform();
}

Transform* Transform::FindChild(std::string_view name) const {
    const auto found = std::ranges::find_if(m_children, [name](const auto& c) { return c->Name == name; });
    return found == m_children.end() ? nullptr : &(*found)->GetTransform();
}

bool Transform::IsChildOf(const Transform& other) const {
    for (const Transform* place = this; place; place = place->m_parent) {
        if (place == &other) return true;
    }
    return false;
}

int Transform::SiblingIndex() const {
    const auto& siblings = Siblings();
    return static_cast<int>(std::ranges::find(siblings, &m_object, &std::shared_ptr<SceneObject>::get) -
                            siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    const auto from = siblings.begin() + SiblingIndex();
    const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from < to) {
        std::rotate(from, from + 1, to + 1);
    } else {
        std::rotate(to, from, from + 1);
    }
}

void Transform::SetAsLastSibling() { SetSiblingIndex(static_cast<int>(Siblings().size()) - 1); }

}  // namespace zarn
