#pragma once
#include <functional>

#include "core/tasks/SafeInvoke.h"
#include "platform/scene/ComponentPool.h"

namespace zarn {

/// A pool of views that are spawned below a parent: `pool.Spawn(row.GetTransform())`. It is bound with
/// BindComponentPool; its owner may follow what happens.
template <std::derived_from<Component> TComponent>
class GoPoolWithParentTransform : public ComponentPool<TComponent, Transform&> {
    using Base = ComponentPool<TComponent, Transform&>;

 public:
    std::function<void()> OnSpawnHandler, OnDespawnHandler;
    std::function<void(TComponent&)> OnDespawnItemHandler;

 protected:
    void OnSpawned(TComponent& item) override {
        Base::OnSpawned(item);
        HVSafeInvoke(OnSpawnHandler);
    }
    void Reinitialize(TComponent& item, Transform& parent) override {
        item.GetTransform().SetParent(&parent, false);
    }
    void OnDespawned(TComponent& item) override {
        Base::OnDespawned(item);
        HVSafeInvoke(OnDespawnHandler);
        HVSafeInvoke(OnDespawnItemHandler, item);
    }
};

}  // namespace zarn
