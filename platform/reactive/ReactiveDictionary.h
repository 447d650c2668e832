#pragma once
#include <utility>

#include "platform/reactive/Observable.h"
#include "platform/values/Containers.h"

namespace zarn {

/// A map that tells every change, after it has happened. Subscribing delivers nothing by itself.
template <class K, class V>
class ReactiveDictionary {
 public:
    struct AddEvent {
        K Key;
        V Value;
    };
    using RemoveEvent = AddEvent;
    struct ReplaceEvent {
        K Key;
        V OldValue;
        V NewValue;
    };

    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }
    int Count() const { return m_items.Count(); }
    bool Contains(const K& key) const { return m_items.Contains(key); }
    /// The value of a key that is there; another key throws KeyNotFoundException.
    const V& operator[](const K& key) const { return m_items[key]; }
    const V* Find(const K& key) const { return m_items.Find(key); }
    V GetOr(const K& key, V otherwise) const { return m_items.GetOr(key, std::move(otherwise)); }

    /// Adds a new key; one that is there already throws ArgumentException.
    void Add(K key, V value) {
        m_items.Add(key, value);
        m_added.OnNext({std::move(key), std::move(value)});
        m_countChanged.OnNext(Count());
    }
    /// Adds the key, or replaces its value and tells so even when the new one is equal.
    void Set(K key, V value) {
        V* present = m_items.Find(key);
        if (!present) return Add(std::move(key), std::move(value));
        V old = std::exchange(*present, value);
        m_replaced.OnNext({std::move(key), std::move(old), std::move(value)});
    }
    bool Remove(const K& key) {
        V* present = m_items.Find(key);
        if (!present) return false;
        RemoveEvent event{key, std::move(*present)};
        m_items.Remove(event.Key);
        m_removed.OnNext(event);
        m_countChanged.OnNext(Count());
        return true;
    }
    void Clear() {
        const bool hadItems = !m_items.IsEmpty();
        m_items.Clear();
        m_reset.OnNext({});
        if (hadItems) m_countChanged.OnNext(0);
    }

    Observable<AddEvent> ObserveAdd() { return m_added.AsObservable(); }
    Observable<RemoveEvent> ObserveRemove() { return m_removed.AsObservable(); }
    Observable<ReplaceEvent> ObserveReplace() { return m_replaced.AsObservable(); }
    Observable<Nothing> ObserveReset() { return m_reset.AsObservable(); }
    Observable<int> ObserveCountChanged() { return m_countChanged.AsObservable(); }

 private:
    Map<K, V> m_items{Present};
    Subject<AddEvent> m_added;
    Subject<RemoveEvent> m_removed;
    Subject<ReplaceEvent> m_replaced;
    Subject<Nothing> m_reset;
    Subject<int> m_countChanged;
};

}  // namespace zarn
