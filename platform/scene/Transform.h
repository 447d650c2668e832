#pragma once
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "platform/math/LocalPlace.h"

namespace zarn {

class Scene;
class SceneObject;

/// The place of a scene object: its parent and children, and its position, rotation and scale relative to the
/// parent. World values are worked out when they are asked for.
class Transform {
 public:
    explicit Transform(SceneObject& object) : m_object(object) {}
    virtual ~Transform() = default;
    Transform(const Transform&) = delete;

    SceneObject& Object() const { return m_object; }

    const LocalPlace& Local() const { return m_local; }
    Vector3 LocalPosition() const { return m_local.Position; }
    Quaternion LocalRotation() const { return m_local.Rotation; }
    Vector3 LocalScale() const { return m_local.Scale; }
    void SetLocal(const LocalPlace& place);
    virtual void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return Vector3(WorldMatrix()[3]); }
    Quaternion Rotation() const;
    /// The scale in the world; exact unless a rotated object stands in an unevenly scaled one.
    Vector3 LossyScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);

    Vector3 LocalEulerAngles() const { return ToEuler(m_local.Rotation); }
    Vector3 EulerAngles() const { return ToEuler(Rotation()); }
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }

    Vector3 Forward() const { return Rotation() * kForward; }
    Vector3 Right() const { return Rotation() * kRight; }
    Vector3 Up() const { return Rotation() * kUp; }
    void LookAt(Vector3 target, Vector3 up = kUp) { SetRotation(LookRotation(target - Position(), up)); }

    const Matrix& WorldMatrix() const;
    Vector3 TransformPoint(Vector3 local) const { return Vector3(WorldMatrix() * Vector4(local, 1)); }
    Vector3 InverseTransformPoint(Vector3 world) const {
        return Vector3(glm::inverse(WorldMatrix()) * Vector4(world, 1));
    }

    Transform* Parent() const { return m_parent; }
    /// Puts the object under another, or at the root of its scene, behind the children there. It keeps its
    /// place in the world, or else its local values. A parent below the object itself is an error.
    void SetParent(Transform* parent, bool worldPositionStays = true);

    int ChildCount() const { return static_cast<int>(m_children.size()); }
    Transform& Child(int index) const;
    /// The first child of that name; null when there is none.
    Transform* FindChild(std::string_view name) const;
    bool IsChildOf(const Transform& other) const;

    /// The place among the parent's children, or among the roots of the scene.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

 protected:
    /// Forgets the world values of this object and everything below it.
    void Moved();

    /// An empty transform of the same kind: children and copies of an object get it.
    virtual std::unique_ptr<Transform> MakeSameKind(SceneObject& object) const;
    /// Takes over the local values of a transform of the same kind.
    virtual void CopyValues(const Transform& original);
    virtual void OnParentChanged() {}
    virtual void OnComponentsChanged() {}

 private:
    friend class Scene;
    friend class SceneObject;
    std::vector<std::shared_ptr<SceneObject>>& Siblings() const;

    SceneObject& m_object;
    Transform* m_parent = nullptr;
    std::vector<std::shared_ptr<SceneObject>> m_children;

    LocalPlace m_local;
    mutable Matrix m_world{1};
    mutable bool m_worldIsKnown = false;
};

}  // namespace zarn
