#pragma once
#include <string>

#include "platform/injection/MemoryPool.h"
#include "platform/scene/SceneServices.h"

namespace zarn {

/// A pool of views: copies of a template that are inactive below the pool's group while they are idle.
template <std::derived_from<Component> T, class... Arguments>
class ComponentPool : public MemoryPool<T, Arguments...> {
 public:
    void SetGroup(Transform* group) { m_group = group ? &group->Object() : nullptr; }

 protected:
    void OnCreated(T& item) override { item.Object().SetActive(false); }
    void OnSpawned(T& item) override { item.Object().SetActive(true); }
    void OnDespawned(T& item) override {
        if (item.IsDestroyed()) return;
        item.Object().SetActive(false);
        Transform& place = item.GetTransform();
        if (m_group && place.Parent() != &m_group->GetTransform()) {
            place.SetParent(&m_group->GetTransform(), false);
        }
    }
    void OnDestroyed(T& item) override {
        if (!item.IsDestroyed()) item.Object().Destroy();
    }
    bool IsUsable(const T& item) const override { return !item.IsDestroyed(); }

 private:
    Live<SceneObject> m_group;
};

struct ComponentPoolOptions {
    const SceneObject& Template;
    /// The name of the object that holds the idle ones.
    std::string Group = "Pool";
    int InitialSize = 0;
    int Maximum = std::numeric_limits<int>::max();
};

/// Binds a pool class as one instance; its constructor and its things get their services.
template <class Pool>
Binder<Pool> BindComponentPool(Container& container, const ComponentPoolOptions& options) {
    auto binder = container.BindInterfacesAndSelfTo<Pool>();
    binder.FromMethod([original = Live<const SceneObject>(&options.Template), group = options.Group,
                       size = options.InitialSize, maximum = options.Maximum](Container& services) {
        auto pool = services.Instantiate<Pool>();
        SceneObject& holder = SceneObject::Create(group);
        pool->SetGroup(&holder.GetTransform());
        pool->SetUp(
            [&services, original, holder = Live<SceneObject>(&holder)] {
                using Item = typename Pool::Item;
                return Shared(CopyWithServices<Item>(services, *original, &holder->GetTransform()));
            },
            size, maximum);
        return pool;
    });
    return binder;
}

}  // namespace zarn
