#pragma once
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "client/gui/elements/UIElement.h"
#include "core/memory/LowMemory.h"
#include "core/pools/GoPoolWithParentTransform.h"

namespace zarn::rewards {

struct CommonRewardConfig {
    static constexpr const char* NAME = "module_config_common_reward";

    /// How many of each part are made in advance, where there is memory for it.
    int InitialPoolSize = 0;
    /// The object below which idle parts wait.
    std::string PoolsGroupName;
    /// The template that has one of each part.
    std::string Parts;

    void DataParts(DataFields& data);
};

/// Where cards, their parts and sets of them come from and go back to. Each class has a pool; its template is
/// the child of "Rewards/Parts" that has it.
class UIMainCommonRewardPools final : public IMemoryPrepareable, public IMemoryCleanable, public IDisposable {
 public:
    using Interfaces = Types<IMemoryPrepareable, IMemoryCleanable>;

    explicit UIMainCommonRewardPools(const std::shared_ptr<CommonRewardConfig>& config);

    template <std::derived_from<UIElement> T>
    T& Spawn(Transform& parent) {
        return static_cast<T&>(PoolOf(typeid(T)).Spawn(parent));
    }
    void Return(UIElement& part) { PoolOf(typeid(part)).Despawn(&part); }

    void Prepare() override;
    void FreeMemory() override;
    void Dispose() override;

 private:
    class Pool final : public GoPoolWithParentTransform<UIElement> {
        void OnSpawned(UIElement& part) override;
        void OnDespawned(UIElement& part) override;
    };
    Pool& PoolOf(const std::type_info& part);

    const int m_initialPoolSize;
    std::unordered_map<std::type_index, Pool> m_pools;
};

}  // namespace zarn::rewards
