#pragma once
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "core/logging/HVException.h"
#include "core/pools/InstantiateLocation.h"
#include "core/pools/SceneObjectPool.h"
#include "core/pools/ScratchPools.h"
#include "core/scene/ComponentLookup.h"
#include "core/time/HVStopwatch.h"
#include "platform/injection/Lifecycle.h"
#include "platform/values/Enum.h"

namespace zarn {

HV_EXCEPTION(ObjectPoolException, HVException, "ObjectPoolException");

ENUM(SceneObjectPoolControllerState, None = 0, Preload = 1, Ready = 2, Disposed = 3)

/// Keeps the short-lived objects of a battle for reuse: units, shots, effects. Each template has a pool,
/// which comes into being when its first object is taken.
///
/// What is returned is switched off at once and goes into its pool in the late update. All calls come from
/// the thread on which the controller was created.
class SceneObjectPoolController final : public Component, public IDisposable {
 public:
    /// Ready without any settings: every pool is unlimited.
    void Initiate();
    /// Reads the settings component of a template and makes the objects that it asks for, so many percent of
    /// them. With 0 the settings do not matter.
    void Initiate(const SceneObject& settingsTemplate, int sizePercentage);
    SceneObjectPoolControllerState State() const;
    /// The inactive object below which the idle ones are.
    Transform& Parent() const;

    /// Null when too many objects of that template are in use.
    SceneObject* Instantiate(const SceneObject& original, const InstantiateLocation& location);
    /// Throws ObjectPoolException then.
    SceneObject& InstantiateStrictly(const SceneObject& original, const InstantiateLocation& location);
    /// Gives a component of the object; see CheckedGetComponentOnce.
    template <std::derived_from<Component> T>
    T* Instantiate(const SceneObject& original, const InstantiateLocation& location,
                   GetterComponentOption option) {
        return EngineUtils::CheckedGetComponentOnce<T>(InstantiateStrictly(original, location), option);
    }

    /// Takes an object back; one that is back already is ignored. One that did not come from here is an
    /// error, and is destroyed.
    void Destroy(SceneObject& instance, bool destroyImmediate = false);
    /// Takes back an object that may come from anywhere; a foreign one is destroyed without an error.
    void DestroyUnknown(SceneObject& instance);
    void DestroyWithoutPool(SceneObject& instance);

    /// Makes idle objects ahead of their use.
    void Preload(const SceneObject& original, int count);

    /// Destroys the idle objects. Those in use stay, and are destroyed when they are returned.
    void Dispose() override;

    /// For each name of a template how many objects were in use at the same time.
    std::map<std::string, int> UsageStatistics() const;
    /// A table of the pools, with the time that taking and returning took.
    std::string Statistics() const;

 protected:
    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDestroyed() override { Dispose(); }

 private:
    struct Pool : SceneObjectPool {
        std::string Name, PooledName, UnpooledName;
        std::vector<Live<SceneObject>> Idle;
        int InstanceCount = 0, InstantiateCount = 0, MaxUsedInstanceCount = 0;
    };
    struct Instance {
        Live<SceneObject> Object;
        std::shared_ptr<Pool> Home;
        bool IsOut = true;
    };
    struct Reusable {
        Live<Component> Owner;
        IReusable* Call;
    };

    void CheckThread() const;
    std::shared_ptr<Pool> AddPool(const SceneObjectPool& settings);
    std::shared_ptr<Pool> PoolOf(const SceneObject& original);
    Instance* Find(const SceneObject& object);

    SceneObject* TakeIdle(Pool& pool, const InstantiateLocation& location);
    Instance& MakeNew(const std::shared_ptr<Pool>& pool, const InstantiateLocation& location);
    void MakeIdle(const std::shared_ptr<Pool>& pool, int count);
    void Return(SceneObject& object, bool immediately, bool mayBeUnknown);
    void EndUse(Instance instance);
    void Park(SceneObject& object, Pool& pool);
    void TellReusables(const Live<SceneObject>& object, void (IReusable::*call)(), std::string_view what);

    SceneObjectPoolControllerState m_state = SceneObjectPoolControllerState::None;
    std::thread::id m_thread;
    std::string m_threadName;
    Live<SceneObject> m_parent;
    std::unordered_map<const SceneObject*, std::shared_ptr<Pool>> m_pools;
    std::unordered_map<const SceneObject*, Instance> m_instances;
    std::vector<Instance> m_returned, m_returning;
    ListParameterPool<Reusable> m_reusablePool{1, 16};

    struct {
        int Instantiate = 0, Destroy = 0, EngineInstantiate = 0, EngineDestroy = 0;
    } m_counts;
    HVStopwatch m_instantiateTime, m_destroyTime, m_preloadTime;
};

}  // namespace zarn
