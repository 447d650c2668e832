#pragma once
#include <algorithm>
#include <functional>
#include <limits>
#include <memory>
#include <utility>
#include <vector>

#include "platform/injection/Container.h"
#include "platform/values/Exception.h"

namespace zarn {

/// Things that are used again and again: Spawn takes an idle one or makes a new one, Despawn takes it back. A
/// pool owns its things, also those that are out.
///
/// A derived class says what happens to a thing at each turn. For a new one OnCreated comes first; every
/// Spawn then calls OnSpawned and, with its arguments, Reinitialize.
template <class T, class... Arguments>
class MemoryPool : public IDisposable {
 public:
    using Item = T;
    using Maker = std::function<std::shared_ptr<T>()>;

    /// Makes the first things. More than `maximum` idle ones are not kept.
    void SetUp(Maker make, int initialSize = 0, int maximum = std::numeric_limits<int>::max()) {
        m_make = std::move(make);
        m_maximum = maximum;
        Prepare(initialSize);
    }
    /// Makes things until that many are idle.
    void Prepare(int idleCount) {
        while (IdleCount() < std::min(idleCount, m_maximum)) m_idle.push_back(Make());
    }
    /// Destroys the idle things, and forgets those that somebody else has ended.
    void DropIdle() {
        for (const std::shared_ptr<T>& item : std::exchange(m_idle, {})) OnDestroyed(*item);
        std::erase_if(m_active, [this](const std::shared_ptr<T>& item) { return !IsUsable(*item); });
    }
    /// Destroys all things.
    void Dispose() override {
        for (auto* items : {&m_idle, &m_active}) {
            for (const std::shared_ptr<T>& item : std::exchange(*items, {})) OnDestroyed(*item);
        }
    }

    T& Spawn(Arguments... arguments) {
        std::shared_ptr<T> item;
        while (!item && !m_idle.empty()) {
            if (IsUsable(*m_idle.back())) item = std::move(m_idle.back());
            m_idle.pop_back();
        }
        if (!item) item = Make();
        m_active.push_back(item);
        OnSpawned(*item);
        Reinitialize(*item, arguments...);
        return *item;
    }
    /// Null is ignored; a thing that is not out throws.
    void Despawn(T* item) {
        if (!item) return;
        const auto found = std::ranges::find(m_active, item, &std::shared_ptr<T>::get);
        if (found == m_active.end()) throw InvalidOperationException("The thing is not out of this pool");
        const std::shared_ptr<T> kept = std::move(*found);
        m_active.erase(found);
        if (static_cast<int>(m_idle.size()) < m_maximum) {
            m_idle.push_back(kept);
            OnDespawned(*kept);
        } else {
            OnDespawned(*kept);
            OnDestroyed(*kept);
        }
    }

    int IdleCount() const { return static_cast<int>(m_idle.size()); }

 protected:
    virtual void OnCreated(T&) {}
    virtual void OnSpawned(T&) {}
    virtual void Reinitialize(T&, Arguments...) {}
    virtual void OnDespawned(T&) {}
    virtual void OnDestroyed(T&) {}
    /// Whether an idle thing is still there: somebody else may have ended it.
    virtual bool IsUsable(const T&) const { return true; }

 private:
    std::shared_ptr<T> Make() {
        if (!m_make) throw InvalidOperationException("The pool is not set up");
        std::shared_ptr<T> item = m_make();
        OnCreated(*item);
        return item;
    }

    Maker m_make;
    int m_maximum = 0;
    std::vector<std::shared_ptr<T>> m_idle, m_active;
};

}  // namespace zarn
