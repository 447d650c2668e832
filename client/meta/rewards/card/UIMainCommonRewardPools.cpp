/*
 * Keeps one pool for each class of element found among the children of the parts template, and
 * hands elements out by class. The constructor creates the pools and no later call adds one, so a
 * class without a template child cannot be spawned or returned. Pool wraps the reuse hooks of an
 * element around those of the base pool.
 */
#include "client/meta/rewards/card/UIMainCommonRewardPools.h"

#include "client/gui/layers/ViewLoader.h"
#include "core/pools/SceneObjectPool.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/SceneServices.h"

namespace zarn::rewards {

void CommonRewardConfig::DataParts(DataFields& data) {
    data("InitialPoolSize", InitialPoolSize);
    data("PoolsGroupName", PoolsGroupName);
    data("Parts", Parts);
}

UIMainCommonRewardPools::UIMainCommonRewardPools(const std::shared_ptr<CommonRewardConfig>& config)
    : m_initialPoolSize(config->InitialPoolSize) {
    SceneObject& group = SceneObject::Create(config->PoolsGroupName);
    const Transform& originals = ViewTemplate(config->Parts).GetTransform();
    for (int i = 0; i < originals.ChildCount(); ++i) {
        const Live<SceneObject> original = &originals.Child(i).Object();
        const UIElement& part = *Live(original->GetComponent<UIElement>());
        // The key is the part's real class, since typeid looks through the reference. Return finds
        // the same pool again from a plain UIElement.
        Pool& pool = m_pools[typeid(part)];
        pool.SetGroup(&group.GetTransform());
        // Copies are made on demand from the template's child, so that child has to outlive the
        // pool's use.
        pool.SetUp([original, group = Live(&group)] {
            const SceneObject& copy = SceneObject::Copy(*original, {.Parent = &group->GetTransform()});
            return Shared(*copy.GetComponent<UIElement>());
        });
    }
}

void UIMainCommonRewardPools::Pool::OnSpawned(UIElement& part) {
    GoPoolWithParentTransform::OnSpawned(part);
    if (auto* reusable = dynamic_cast<IReusable*>(&part)) reusable->Create();
}

void UIMainCommonRewardPools::Pool::OnDespawned(UIElement& part) {
    // The reverse order of OnSpawned: the element resets itself before the base pool takes it. One
    // already destroyed is not touched.
    if (auto* reusable = dynamic_cast<IReusable*>(&part); reusable && !part.IsDestroyed())
        reusable->Destroy();
    GoPoolWithParentTransform::OnDespawned(part);
}

UIMainCommonRewardPools::Pool& UIMainCommonRewardPools::PoolOf(const std::type_info& part) {
    const auto found = m_pools.find(part);
    if (found == m_pools.end())
        throw InvalidOperationException(fmt::format("Reward cards have no part '{}'", part.name()));
    return found->second;
}

void UIMainCommonRewardPools::Prepare() {
    for (auto& [part, pool] : m_pools) pool.Prepare(m_initialPoolSize);
}

void UIMainCommonRewardPools::FreeMemory() {
    for (auto& [part, pool] : m_pools) pool.DropIdle();
}

void UIMainCommonRewardPools::Dispose() {
    for (auto& [part, pool] : m_pools) pool.Dispose();
}

}  // namespace zarn::rewards
