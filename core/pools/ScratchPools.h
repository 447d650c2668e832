#pragma once
#include <boost/unordered/unordered_flat_map.hpp>
#include <boost/unordered/unordered_flat_set.hpp>
#include <utility>
#include <vector>

namespace zarn {

/// Collections for work that is done in every frame: one that is pushed back keeps its memory for the next
/// user, so that nothing is allocated in the long run.
///
///     std::vector<Unit*> units = pool.Pop();
///     ...
///     pool.Push(std::move(units));
template <class Collection>
class ScratchPool {
 public:
    /// Makes the first collections, each with room for `itemCapacity` items. More than `maxPoolSize` are not
    /// kept; below 1 there is no limit.
    explicit ScratchPool(int poolCapacity = 0, int itemCapacity = 0, int maxPoolSize = 0)
        : m_itemCapacity(itemCapacity), m_maxPoolSize(maxPoolSize) {
        for (int i = 0; i < poolCapacity; ++i) m_pool.push_back(Make(itemCapacity));
    }

    /// An empty collection.
    Collection Pop() { return Pop(m_itemCapacity); }
    /// One with room for so many items.
    Collection Pop(int requiredCapacity) {
        if (m_pool.empty()) return Make(requiredCapacity);
        Collection collection = std::move(m_pool.back());
        m_pool.pop_back();
        collection.reserve(requiredCapacity);
        return collection;
    }
    void Push(Collection collection) {
        if (m_maxPoolSize >= 1 && Count() >= m_maxPoolSize) return;
        collection.clear();
        m_pool.push_back(std::move(collection));
    }
    void Clear() { m_pool.clear(); }
    int Count() const { return static_cast<int>(m_pool.size()); }

 private:
    static Collection Make(int capacity) {
        Collection collection;
        collection.reserve(capacity);
        return collection;
    }

    int m_itemCapacity, m_maxPoolSize;
    std::vector<Collection> m_pool;
};

template <class T>
using ListParameterPool = ScratchPool<std::vector<T>>;
template <class T>
using HashSetParameterPool = ScratchPool<boost::unordered_flat_set<T>>;
template <class TKey, class TValue>
using DictionaryParameterPool = ScratchPool<boost::unordered_flat_map<TKey, TValue>>;

}  // namespace zarn
