#pragma once
#include <tsl/ordered_map.h>

#include <map>
#include <unordered_map>

#include "platform/values/Exception.h"

namespace zarn {

namespace detail {

/// A map that also finds the key of a value; a value belongs to one key only.
template <class KeyMap, class ValueMap>
class TwoWayMap {
 public:
    using Key = typename KeyMap::key_type;
    using Value = typename KeyMap::mapped_type;
    using value_type = typename KeyMap::value_type;
    using const_iterator = typename KeyMap::const_iterator;

    const_iterator begin() const { return m_dict.begin(); }
    const_iterator end() const { return m_dict.end(); }
    int Count() const { return static_cast<int>(m_dict.size()); }

    /// The value of a key that is there; another key throws KeyNotFoundException.
    const Value& operator[](const Key& key) const {
        const Value* value = TryGetValue(key);
        if (!value) throw KeyNotFoundException("The key is not in the dictionary");
        return *value;
    }
    /// These two give null when there is nothing.
    const Value* TryGetValue(const Key& key) const { return Find(m_dict, key); }
    const Key* TryGetKey(const Value& value) const { return Find(m_dictRevers, value); }
    bool ContainsKey(const Key& key) const { return TryGetValue(key) != nullptr; }
    bool ContainsValue(const Value& value) const { return TryGetKey(value) != nullptr; }

    /// Throws ArgumentException, and changes nothing, when the key or the value is there already.
    void Add(const Key& key, const Value& value) {
        if (ContainsKey(key) || ContainsValue(value)) {
            throw ArgumentException("The key or the value is in the dictionary already");
        }
        m_dict.emplace(key, value);
        m_dictRevers.emplace(value, key);
    }
    // These take copies: what they are given may stand in the dictionary itself.

    /// Adds the pair; pairs that held the key or the value go.
    void Set(Key key, Value value) {
        Remove(key);
        if (const Key* holder = TryGetKey(value)) Remove(*holder);
        Add(key, value);
    }
    bool Remove(Key key) {
        const Value* value = TryGetValue(key);
        if (!value) return false;
        m_dictRevers.erase(*value);
        m_dict.erase(key);
        return true;
    }
    void Clear() {
        m_dict.clear();
        m_dictRevers.clear();
    }

 private:
    template <class Map>
    static const typename Map::mapped_type* Find(const Map& map, const typename Map::key_type& key) {
        const auto found = map.find(key);
        return found == map.end() ? nullptr : &found->second;
    }

    KeyMap m_dict;
    ValueMap m_dictRevers;
};

}  // namespace detail

/// Keeps the order in which the pairs were added.
template <class K, class V>
using BidirectionalDictionary = detail::TwoWayMap<tsl::ordered_map<K, V>, std::unordered_map<V, K>>;

/// In the order of the keys.
template <class K, class V>
using BidirectionalSortedDictionary = detail::TwoWayMap<std::map<K, V>, std::map<V, K>>;

}  // namespace zarn
