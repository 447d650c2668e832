#pragma once
#include <fmt/format.h>

#include <utility>

#include "core/logging/HVException.h"
#include "core/text/ToText.h"
#include "core/values/IsNull.h"
#include "platform/values/Containers.h"
#include "platform/values/Exception.h"

// Operations on maps, those that tell their changes too.

namespace zarn {

template <class T, class Key>
concept DictionaryOf = requires(const T& dictionary, const Key& key) { *dictionary.Find(key); };

/// The value of the key; one that is missing throws HVKeyNotFoundException, which names it.
template <class Key, DictionaryOf<Key> Dictionary>
auto& GetValueEx(Dictionary& dictionary, const Key& key) {
    auto* value = dictionary.Find(key);
    if (!value) throw HVKeyNotFoundException("The key is not found in the dictionary", key);
    return *value;
}
template <class Key, DictionaryOf<Key> Dictionary, class Value>
auto GetValueExSafe(const Dictionary& dictionary, const Key& key, Value&& defaultValue) {
    const auto* value = dictionary.Find(key);
    return value ? *value : std::decay_t<decltype(*value)>(std::forward<Value>(defaultValue));
}
/// Adds a new key; one that is there already throws an exception that names it.
template <class Key, DictionaryOf<Key> Dictionary, class Value>
void AddValueEx(Dictionary& dictionary, const Key& key, Value&& value) {
    try {
        dictionary.Add(key, std::forward<Value>(value));
    } catch (const ArgumentException&) {
        throw ArgumentException(fmt::format(
            "An element with the same key already exists in the dictionary (key='{}').", ToText(key)));
    }
}
template <class Key, DictionaryOf<Key> Dictionary, class Value>
void AddIfNotNull(Dictionary& dictionary, const Key& key, Value&& value) {
    if (!IsNull(key) && !IsNull(value)) dictionary.Add(key, std::forward<Value>(value));
}

namespace DictionaryUtils {

/// What the key leads to in a map of lists or maps; a new key leads to an empty one.
template <class K, class Inner>
Inner& InnerOf(Map<K, Inner>& dictionary, const K& key) {
    Inner* inner = dictionary.Find(key);
    return inner ? *inner : dictionary.Add(key, Inner(Present));
}

// Maps of lists.

/// Gives the list that the value went to.
template <class K, class V>
List<V>& AddToInnerList(Map<K, List<V>>& dictionary, const K& key, V value) {
    List<V>& list = InnerOf(dictionary, key);
    list.Add(std::move(value));
    return list;
}
/// Takes the first equal value out and gives its list; null when the map has none, or none any more.
template <class K, class V>
List<V>* RemoveFromInnerListSafe(Map<K, List<V>>& dictionary, const K& key, const V& value,
                                 bool removeEmptyList) {
    List<V>* list = dictionary.Find(key);
    if (!list || !list->Remove(value) || !list->IsEmpty() || !removeEmptyList) return list;
    dictionary.Remove(key);
    return nullptr;
}

// Maps of maps.

/// Throws ArgumentException when the two keys are there already.
template <class K1, class K2, class V>
void Add(Map<K1, Map<K2, V>>& dictionary, const K1& key1, const K2& key2, V value) {
    InnerOf(dictionary, key1).Add(key2, std::move(value));
}
template <class K1, class K2, class V>
void AddWithReplace(Map<K1, Map<K2, V>>& dictionary, const K1& key1, const K2& key2, V value) {
    InnerOf(dictionary, key1).Set(key2, std::move(value));
}

// Maps of counts, in which a key stands while its count is above 0. A map that tells its changes tells one.

template <class Dictionary, class Key>
void IncrementSafe(Dictionary& dictionary, const Key& key) {
    dictionary.Set(key, GetValueExSafe(dictionary, key, 0) + 1);
}
/// Throws KeyNotFoundException for a key without a count.
template <class Dictionary, class Key>
void DecrementAndDeleteIfLessThanOne(Dictionary& dictionary, const Key& key) {
    const int count = dictionary[key];
    if (count < 2) {
        dictionary.Remove(key);
    } else {
        dictionary.Set(key, count - 1);
    }
}

}  // namespace DictionaryUtils
}  // namespace zarn
