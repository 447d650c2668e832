/*
 * Hands out copies of templates and takes them back, with one pool for each template. Instantiate
 * takes an idle object or copies the template; Return switches an object off and queues it;
 * OnLateUpdate passes the queue to EndUse, which parks the object below an inactive parent or
 * destroys it. m_instances maps the objects made here to their pool and an IsOut flag, which
 * reveals strangers and repeated returns. An instance shares ownership of its pool, so a return in
 * progress can outlast Dispose. Taking and returning are bound to the thread that created the
 * component.
 */
#include "core/pools/SceneObjectPoolController.h"

#include "core/parameters/ParamNames.h"
#include "core/scene/Names.h"
#include "platform/threads/CurrentThread.h"

namespace zarn {
namespace {

/// Adds the time until the end of the block.
struct Measured {
    explicit Measured(HVStopwatch& watch) : Watch(watch) { Watch.Start(); }
    ~Measured() { Watch.Stop(); }
    HVStopwatch& Watch;
};

[[noreturn]] void ThrowWrongState(std::string_view expected, SceneObjectPoolControllerState actual) {
    throw ObjectPoolException(
        fmt::format("SceneObjectPoolController.Initiate::State is not {} (state = {})", expected, actual));
}

}  // namespace

void SceneObjectPoolController::OnCreated() {
    m_thread = std::this_thread::get_id();
    m_threadName = CurrentThread::Name();
    m_parent = &SceneObject::Create("Pool", &GetTransform());
    // Whatever is parked below it is inactive without being switched off itself.
    m_parent->SetActive(false);
}

void SceneObjectPoolController::CheckThread() const {
    if (std::this_thread::get_id() == m_thread) return;
    throw ObjectPoolException(
        fmt::format("SceneObjectPoolController::Method must be called always from the same thread "
                    "(expectedThread={}, actualThread={})",
                    m_threadName, CurrentThread::Name()));
}

SceneObjectPoolControllerState SceneObjectPoolController::State() const {
    CheckThread();
    return m_state;
}

Transform& SceneObjectPoolController::Parent() const {
    CheckThread();
    return m_parent->GetTransform();
}

void SceneObjectPoolController::Initiate() {
    CheckThread();
    m_state = SceneObjectPoolControllerState::Ready;
}

// Works once, from the state None. With a percentage below 1 the settings are not read, so their
// limits do not apply either: pools are then made on demand without limits.
void SceneObjectPoolController::Initiate(const SceneObject& settingsTemplate, int sizePercentage) {
    CheckThread();
    if (m_state != SceneObjectPoolControllerState::None) ThrowWrongState("None", m_state);
    m_state = SceneObjectPoolControllerState::Ready;
    if (sizePercentage < 1) return;

    // Preloading counts in both times, so the time of Instantiate includes it.
    const Measured total(m_instantiateTime), preload(m_preloadTime);
    const auto* settings = settingsTemplate.GetComponent<SceneObjectPoolControllerSettings>();
    if (!settings) throw ObjectPoolException("SceneObjectPoolController.Initiate::There are no settings");
    for (const SceneObjectPool& wanted : settings->Pools) {
        if (!wanted.Template) continue;
        if (m_pools.contains(wanted.Template.Get())) {
            HVLogger::Error("SceneObjectPoolController.Initiate::The template has two pools",
                            {{CEParamNameS::TemplateName, wanted.Template->Name}});
            continue;
        }
        // Rounds up, so a small percentage still preloads something: 1 percent of 1 gives 100 /
        // 100 = 1, while a count of 0 stays 0.
        MakeIdle(AddPool(wanted), (sizePercentage * wanted.PreloadCount + 99) / 100);
    }
}

void SceneObjectPoolController::Preload(const SceneObject& original, int count) {
    CheckThread();
    HVLogger::Assert(count > 0);
    if (m_state != SceneObjectPoolControllerState::Ready) ThrowWrongState("Ready", m_state);
    const Measured total(m_instantiateTime), preload(m_preloadTime);
    MakeIdle(PoolOf(original), count);
}

std::shared_ptr<SceneObjectPoolController::Pool> SceneObjectPoolController::AddPool(
    const SceneObjectPool& settings) {
    const auto pool = std::make_shared<Pool>(Pool{settings});
    pool->Name = settings.Template->Name;
    pool->PooledName = pool->Name + "(Pool)";
    pool->UnpooledName = pool->Name + "(Unpooled)";
    return m_pools[settings.Template.Get()] = pool;
}

// The key is the address of the template, and a pool whose template was destroyed is replaced
// under the same key. Objects still in use keep the old pool alive through their own pointer. A
// pool made here has no limits, as its settings stay 0.
std::shared_ptr<SceneObjectPoolController::Pool> SceneObjectPoolController::PoolOf(
    const SceneObject& original) {
    const auto found = m_pools.find(&original);
    // A new template may stand where a destroyed one was.
    return found != m_pools.end() && found->second->Template ? found->second : AddPool({&original});
}

SceneObjectPoolController::Instance* SceneObjectPoolController::Find(const SceneObject& object) {
    const auto found = m_instances.find(&object);
    // An entry whose object was destroyed elsewhere counts as unknown, because a new object may
    // have the same address.
    return found != m_instances.end() && found->second.Object ? &found->second : nullptr;
}

// Taking.

SceneObject* SceneObjectPoolController::Instantiate(const SceneObject& original,
                                                    const InstantiateLocation& location) {
    CheckThread();
    const Measured total(m_instantiateTime);
    ++m_counts.Instantiate;
    const std::shared_ptr<Pool> pool = PoolOf(original);
    // Held as a Live pointer, since a component may destroy the object while it is being told. The
    // caller then gets null, just as when the limit is reached.
    Live<SceneObject> object = TakeIdle(*pool, location);
    if (!object) {
        // InstanceCount falls only in EndUse, so an object that waits for the late update still
        // counts towards the limit.
        if (pool->MaxInstanceCount >= 1 && pool->InstanceCount >= pool->MaxInstanceCount) return nullptr;
        object = MakeNew(pool, location).Object;
    }
    ++pool->InstantiateCount;
    pool->MaxUsedInstanceCount = std::max(pool->MaxUsedInstanceCount, ++pool->InstanceCount);
    TellReusables(object, &IReusable::Create, "Failed pool-creating component");
    return object.Get();
}

SceneObject& SceneObjectPoolController::InstantiateStrictly(const SceneObject& original,
                                                            const InstantiateLocation& location) {
    if (SceneObject* object = Instantiate(original, location)) return *object;
    throw ObjectPoolException(fmt::format("Reached limit of instances (template name='{}')", original.Name));
}

SceneObject* SceneObjectPoolController::TakeIdle(Pool& pool, const InstantiateLocation& location) {
    Live<SceneObject> object;
    // Takes the object parked last and drops those that were destroyed while idle.
    while (!object && !pool.Idle.empty()) {
        object = pool.Idle.back();
        pool.Idle.pop_back();
    }
    if (!object) return nullptr;
    // An idle object has an entry: EndUse erases only those of objects it destroys, and Dispose
    // clears pools and instances together.
    Find(*object)->IsOut = true;
    object->Name = pool.UnpooledName;
    Transform& place = object->GetTransform();
    if (location.IsNeedSetLocation) {
        place.SetPosition(location.Position);
        place.SetRotation(location.Rotation);
        place.SetLocalScale(pool.Template->GetTransform().LocalScale());
        // Follows the position and rotation, so that WorldPositionStays decides whether they are
        // kept as world values or as local ones. Leaving the inactive parent also makes the object
        // active again.
        place.SetParent(location.Parent, location.WorldPositionStays);
    } else {
        place.SetParent(nullptr, false);
    }
    return object.Get();
}

SceneObjectPoolController::Instance& SceneObjectPoolController::MakeNew(const std::shared_ptr<Pool>& pool,
                                                                        const InstantiateLocation& location) {
    CopyOptions options;
    if (location.IsNeedSetLocation) {
        options.Position = location.Position;
        options.Rotation = location.Rotation;
    }
    SceneObject& object = SceneObject::Copy(*pool->Template, options);
    ++m_counts.EngineInstantiate;
    if (location.Parent) object.GetTransform().SetParent(location.Parent, location.WorldPositionStays);
    // A new instance counts as out, which MakeIdle reverses. The assignment also replaces a stale
    // entry of a destroyed object at the same address.
    return m_instances[&object] = {&object, pool};
}

void SceneObjectPoolController::MakeIdle(const std::shared_ptr<Pool>& pool, int count) {
    if (pool->MaxPoolSize > 0) {
        // Zero or less when the pool is full already; the loop then makes nothing.
        count = std::min(count, pool->MaxPoolSize - static_cast<int>(pool->Idle.size()));
    }
    m_state = SceneObjectPoolControllerState::Preload;
    // A failure ends this preloading but not the start of the game: it is logged, the objects
    // parked so far stay, and the state becomes Ready again.
    try {
        for (int i = 0; i < count; ++i) {
            Instance& made = MakeNew(pool, {});
            made.IsOut = false;
            Park(*made.Object, *pool);
        }
    } catch (...) {
        HVLogger::Exception("SceneObjectPoolController::Preloading failed", std::current_exception());
    }
    m_state = SceneObjectPoolControllerState::Ready;
}

// Returning.

void SceneObjectPoolController::Destroy(SceneObject& instance, bool destroyImmediate) {
    Return(instance, destroyImmediate, false);
}

void SceneObjectPoolController::DestroyUnknown(SceneObject& instance) { Return(instance, false, true); }

void SceneObjectPoolController::DestroyWithoutPool(SceneObject& instance) {
    CheckThread();
    // Switching the object off runs its components, which may destroy it, hence the second look.
    const Live<SceneObject> object(&instance);
    object->SetActive(false);
    if (object) object->Destroy();
}

void SceneObjectPoolController::Return(SceneObject& object, bool immediately, bool mayBeUnknown) {
    CheckThread();
    const Measured total(m_destroyTime);
    // Must come before the search: Dispose has cleared the instances, and objects still in use
    // would be reported as strangers.
    if (m_state == SceneObjectPoolControllerState::Disposed) return DestroyWithoutPool(object);
    Instance* instance = Find(object);
    if (!instance) {
        if (!mayBeUnknown) {
            constexpr std::string_view kError =
                "SceneObjectPoolController.Destroy::Object was instantiated not through the object pool";
            HVLogger::Error(fmt::format("{} (instance name='{}')", kError, object.Name), kError);
        }
        return DestroyWithoutPool(object);
    }
    // It is waiting for the late update or idle already; going on would lower the count twice and
    // park it twice.
    if (!instance->IsOut) return;

    // Set before the object is switched off, so that a component that returns its own object in
    // response is ignored.
    instance->IsOut = false;
    const Instance returned = *instance;  // a component that is switched off may end the controller
    ++m_counts.Destroy;
    object.SetActive(false);
    if (immediately) return EndUse(returned);
    // The list is filled only while OnLateUpdate works through it. The object is queued all the
    // same.
    if (!m_returning.empty()) {
        HVLogger::Warning(
            "SceneObjectPoolController.Destroy:: Trying to enqueue delayed destroy objects while iterating.",
            {{CEParamNameS::SceneObjectName, object.Name}});
    }
    m_returned.push_back(returned);
}

void SceneObjectPoolController::OnLateUpdate() {
    if (m_returned.empty()) return;
    const Measured total(m_destroyTime);
    m_returning.swap(m_returned);  // what comes back meanwhile has its turn in the next frame
    for (const Instance& instance : m_returning) EndUse(instance);
    // Emptied only after the loop, as Return recognizes a running iteration by its content.
    // Dispose leaves this list alone, so the loop may go on after it.
    m_returning.clear();
}

// Takes a copy, because the entry in m_instances may be erased here or by a component that ends
// the controller. The copy also keeps the pool alive until the end.
void SceneObjectPoolController::EndUse(Instance instance) {
    const auto& [object, pool, isOut] = instance;
    // Comes before the check of the object, so that one destroyed while waiting gives its place
    // free.
    --pool->InstanceCount;
    if (!object) return;  // somebody destroyed it meanwhile
    if (pool->MaxPoolSize != 0 && static_cast<int>(pool->Idle.size()) >= pool->MaxPoolSize) {
        ++m_counts.EngineDestroy;
        // Surplus objects go without IReusable::Destroy being called; the entry is removed while
        // the pointer still gives the address.
        m_instances.erase(object.Get());
        object->Destroy();
        return;
    }
    TellReusables(object, &IReusable::Destroy, "Failed pool-destroying component");
    if (!object) return;
    if (m_parent) {
        Park(*object, *pool);
    } else {
        object->Destroy();  // the controller ended meanwhile
    }
}

void SceneObjectPoolController::Park(SceneObject& object, Pool& pool) {
    object.GetTransform().SetParent(&m_parent->GetTransform(), false);
    // Comes after the change of parent; the other way round the object would be active in the
    // scene for a moment. Its own flag must be on so that it becomes active as soon as it is taken
    // out.
    object.SetActive(true);  // below a parent that is not
    object.Name = pool.PooledName;
    pool.Idle.emplace_back(&object);
}

// The list is borrowed from a pool for each call, so a component that takes or returns another
// object while it is told does not disturb the list in use.
void SceneObjectPoolController::TellReusables(const Live<SceneObject>& object, void (IReusable::*call)(),
                                              std::string_view what) {
    // They are collected first, as a call may change the tree.
    std::vector<Reusable> reusables = m_reusablePool.Pop();
    // Inactive parts are included, because a returned object has been switched off by now.
    object->ForEachObject(Inactive::Include, [&reusables](SceneObject& part) {
        part.ForEachComponent<IReusable>([&reusables](Component& component, IReusable& reusable) {
            reusables.push_back({&component, &reusable});
        });
    });
    for (const Reusable& reusable : reusables) {
        // An earlier call may have destroyed this component.
        if (!reusable.Owner) continue;
        // One failing component is logged and the rest are still told.
        try {
            (reusable.Call->*call)();
        } catch (...) {
            HVLogger::Exception(
                fmt::format(
                    "{} (instance name = '{}', component game object name = '{}', component class = '{}')",
                    what, ToEngineObjectNameNullable(object), ToEngineSceneObjectNameNullable(reusable.Owner),
                    ToTypeNameNullable(reusable.Owner.Get())),
                std::current_exception());
        }
    }
    m_reusablePool.Push(std::move(reusables));
}

// Destroys the objects queued for return, and the idle ones along with their parent. Those in use
// stay in the scene, and Return destroys them when they come back.
void SceneObjectPoolController::Dispose() {
    m_state = SceneObjectPoolControllerState::Disposed;
    for (const Instance& instance : m_returned) {
        if (instance.Object) instance.Object->Destroy();
    }
    if (m_parent) m_parent->Destroy();
    // Emptied at once, as EndUse tells by it that a return in progress must destroy its object and
    // not park it.
    m_parent.Reset();
    m_returned.clear();
    m_pools.clear();
    m_instances.clear();
    m_counts = {};
}

// Statistics.

std::map<std::string, int> SceneObjectPoolController::UsageStatistics() const {
    std::map<std::string, int> usage;
    // Adds up, since different templates may have the same name; the sum of their peaks can exceed
    // what was in use at any one time.
    for (const auto& [original, pool] : m_pools) usage[pool->Name] += pool->MaxUsedInstanceCount;
    return usage;
}

std::string SceneObjectPoolController::Statistics() const {
    std::string text;
    for (const auto& [label, watch] :
         {std::pair("Instantiate", &m_instantiateTime), std::pair("Destroy", &m_destroyTime),
          std::pair("Preload", &m_preloadTime)}) {
        text += fmt::format("{}\t{}\t{} ms\n", label, watch->TotalElapsedTicks(), watch->ElapsedMillisec());
    }
    text += fmt::format(
        "InstantiateCount\t{}\t\tDestroyCount\t{}\nEngineInstantiateCount\t{}\t\tEngineDestroyCount\t{}\n",
        m_counts.Instantiate, m_counts.Destroy, m_counts.EngineInstantiate, m_counts.EngineDestroy);
    text += "\nTemplate\tInUse\tPooled\tMaxUsed\tPreload\tTaken\n";
    for (const auto& [original, pool] : m_pools) {
        // The arrow marks pools whose peak use was above the preload count. That count is the one
        // from the settings, before the percentage is applied, and calls of Preload do not change
        // it.
        text += fmt::format("{}\t{}\t{}\t{}\t{}\t{}{}\n", pool->Name, pool->InstanceCount, pool->Idle.size(),
                            pool->MaxUsedInstanceCount, pool->PreloadCount, pool->InstantiateCount,
                            pool->PreloadCount < pool->MaxUsedInstanceCount ? " <<<<<" : "");
    }
    return text;
}

}  // namespace zarn
