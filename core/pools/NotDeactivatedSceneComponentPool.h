// Ready, but the game does not use it yet.
#pragma once
#include <algorithm>
#include <vector>

#include "core/logging/HVLogger.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

/// A component that wants to know what its pool does with it.
class INotDeactivatedReusable {
 public:
    virtual ~INotDeactivatedReusable() = default;
    /// It was made to wait in the pool.
    virtual void PoolPrecreate() = 0;
    virtual void PoolActivate() = 0;
    virtual void PoolDeactivate() = 0;
};

/// Copies of a template that stay active all the time: an idle one is only moved out of sight, to its default
/// place. That is far cheaper than switching objects off and on.
template <std::derived_from<Component> T>
class NotDeactivatedSceneComponentPool {
 public:
    /// The place of a component that waits, below the parent of all of them.
    struct Place {
        Vector3 Position{0};
        Quaternion Rotation = kNoRotation;
        Vector3 Scale{1};
    };

    /// Makes `poolCapacity` components, and later `poolExtend` at once whenever none is left.
    NotDeactivatedSceneComponentPool(int poolCapacity, int poolExtend, const SceneObject& original,
                                     Transform& parent, const Place& place = {})
        : m_poolExtend(poolExtend), m_template(&original), m_parent(&parent.Object()), m_default(place) {
        if (poolExtend < 1) throw ArgumentOutOfRangeException("poolExtend");
        CreateComponents(poolCapacity);
    }

    T& Pop() {
        T* taken = nullptr;
        while (!taken && !m_components.empty()) {
            taken = m_components.back().Get();
            m_components.pop_back();
        }
        if (!taken) {
            taken = &CreateComponent();
            CreateComponents(m_poolExtend - 1);
        }
        if constexpr (kIsTold) taken->PoolActivate();
        return *taken;
    }
    /// The component keeps its rotation and scale.
    void Push(T& component) {
        if constexpr (kIsTold) component.PoolDeactivate();
        component.GetTransform().SetLocalPosition(m_default.Position);
        m_components.emplace_back(&component);
    }
    /// Forgets the idle components; they stay in the scene.
    void Clear() { m_components.clear(); }
    int Count() const { return static_cast<int>(m_components.size()); }

 private:
    static constexpr bool kIsTold = std::derived_from<T, INotDeactivatedReusable>;

    T& CreateComponent() {
        SceneObject& copy = SceneObject::Copy(*m_template, {.Parent = &m_parent->GetTransform()});
        copy.GetTransform().SetLocalPosition(m_default.Position);
        copy.GetTransform().SetLocalRotation(m_default.Rotation);
        copy.GetTransform().SetLocalScale(m_default.Scale);
        T* const component = copy.GetComponent<T>();
        HVLogger::AssertIsNotNull(component);
        return *component;
    }
    void CreateComponents(int count) {
        for (int i = 0; i < count; ++i) {
            T& component = CreateComponent();
            if constexpr (kIsTold) component.PoolPrecreate();
            m_components.emplace_back(&component);
        }
    }

    int m_poolExtend;
    Live<const SceneObject> m_template;
    Live<SceneObject> m_parent;
    Place m_default;
    std::vector<Live<T>> m_components;
};

template <std::derived_from<INotDeactivatedReusable> T>
using NotDeactivatedSceneComponentReusablePool = NotDeactivatedSceneComponentPool<T>;

}  // namespace zarn
