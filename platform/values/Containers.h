#pragma once
#include <tsl/ordered_map.h>
#include <tsl/ordered_set.h>

#include <algorithm>
#include <boost/container/vector.hpp>
#include <initializer_list>
#include <iterator>
#include <utility>
#include <vector>

#include "platform/values/Exception.h"

// The containers of records: Array, List, Set and Map. Each of them can be absent, which is not the same as
// empty, and the wire tells the two apart. One starts absent, is present once it is made or filled, and can
// be looped over and counted in either state. Sets and maps keep the order in which their members came.

namespace zarn {

/// Makes a container that is present and empty: `List<int> ids{Present};`
struct PresentTag {};
inline constexpr PresentTag Present;

namespace detail {

[[noreturn]] void ThrowIndexOutOfRange(int index, int count);
[[noreturn]] void ThrowKeyNotFound();
[[noreturn]] void ThrowRepeatedKey();

/// What the four containers share.
template <class Items>
class Collection {
 public:
    using value_type = typename Items::value_type;

    bool IsPresent() const { return m_present; }
    explicit operator bool() const { return m_present; }
    /// Absent, or without members.
    bool IsEmpty() const { return m_items.empty(); }
    int Count() const { return static_cast<int>(m_items.size()); }
    std::size_t size() const { return m_items.size(); }

    /// Takes every member out; the container is present afterwards.
    void Clear() {
        m_items.clear();
        m_present = true;
    }
    /// Makes the container absent.
    void Reset() {
        m_items = Items();
        m_present = false;
    }

    friend bool operator==(const Collection& one, const Collection& other) {
        return one.m_present == other.m_present && one.m_items == other.m_items;
    }
    friend bool operator==(const Collection& collection, std::nullptr_t) { return !collection.m_present; }

 protected:
    Collection() = default;
    explicit Collection(Items items) : m_items(std::move(items)), m_present(true) {}

    Items m_items;
    bool m_present = false;
};

/// What Array and List share: members that stand one behind the other.
template <class T>
class Sequence : public Collection<boost::container::vector<T>> {
    using Base = Collection<boost::container::vector<T>>;

 public:
    T* begin() { return Base::m_items.data(); }
    T* end() { return begin() + Base::m_items.size(); }
    const T* begin() const { return Base::m_items.data(); }
    const T* end() const { return begin() + Base::m_items.size(); }

    T& operator[](int index) {
        Check(index);
        return Base::m_items[index];
    }
    const T& operator[](int index) const {
        Check(index);
        return Base::m_items[index];
    }

    /// Makes the container present, with that many members at their defaults.
    void Make(int count) {
        Base::m_items.clear();
        Base::m_items.resize(count);
        Base::m_present = true;
    }

    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    /// The place of the first equal member, or -1.
    int IndexOf(const T& item) const {
        const T* found = std::find(begin(), end(), item);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }

 protected:
    using Base::Base;

    void Check(int index) const {
        if (index < 0 || index >= Base::Count()) ThrowIndexOutOfRange(index, Base::Count());
    }
};

}  // namespace detail

/// A row of members whose number does not change.
template <class T>
class Array : public detail::Sequence<T> {
 public:
    Array() = default;
    Array(PresentTag) { this->m_present = true; }
    explicit Array(int length) : Array(length, T()) {}
    Array(int length, const T& value) {
        this->m_items.resize(length, value);
        this->m_present = true;
    }
    Array(std::initializer_list<T> items) : detail::Sequence<T>(boost::container::vector<T>(items)) {}

    int Length() const { return this->Count(); }
};

/// Rows of the same length, each an array of its own.
template <class T>
using Grid = Array<Array<T>>;

template <class T>
class List : public detail::Sequence<T> {
 public:
    List() = default;
    List(PresentTag) { this->m_present = true; }
    List(std::initializer_list<T> items) : detail::Sequence<T>(boost::container::vector<T>(items)) {}

    T& Add(T item) {
        this->m_present = true;
        return this->m_items.emplace_back(std::move(item));
    }
    void Insert(int index, T item) {
        if (index != this->Count()) this->Check(index);
        this->m_present = true;
        this->m_items.insert(this->m_items.begin() + index, std::move(item));
    }
    /// Takes the first equal member out; says whether there was one.
    bool Remove(const T& item) {
        const int index = this->IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        this->Check(index);
        this->m_items.erase(this->m_items.begin() + index);
    }
    void Reserve(int capacity) { this->m_items.reserve(capacity); }
};

template <class T>
class Set : public detail::Collection<
                tsl::ordered_set<T, std::hash<T>, std::equal_to<T>, std::allocator<T>, std::vector<T>>> {
 public:
    Set() = default;
    Set(PresentTag) { this->m_present = true; }
    Set(std::initializer_list<T> items) {
        this->m_present = true;
        for (const T& item : items) Add(item);
    }

    const T* begin() const { return this->m_items.data(); }
    const T* end() const { return begin() + this->m_items.size(); }

    /// Says whether the member is new.
    bool Add(T item) {
        this->m_present = true;
        return this->m_items.insert(std::move(item)).second;
    }
    bool Remove(const T& item) { return this->m_items.erase(item) > 0; }
    bool Contains(const T& item) const { return this->m_items.contains(item); }
};

template <class K, class V>
class Map : public detail::Collection<
                tsl::ordered_map<K, V, std::hash<K>, std::equal_to<K>, std::allocator<std::pair<K, V>>,
                                 std::vector<std::pair<K, V>>>> {
 public:
    /// A loop sees references: `for (auto [key, value] : map) value += 1;`
    template <class Value>
    class Iterator {
     public:
        using value_type = std::pair<const K&, Value&>;
        using difference_type = std::ptrdiff_t;
        Iterator() = default;
        explicit Iterator(const std::pair<K, V>* entry) : m_entry(entry) {}
        value_type operator*() const { return {m_entry->first, const_cast<Value&>(m_entry->second)}; }
        Iterator& operator++() {
            ++m_entry;
            return *this;
        }
        Iterator operator++(int) { return Iterator(m_entry++); }
        friend bool operator==(const Iterator&, const Iterator&) = default;

     private:
        const std::pair<K, V>* m_entry = nullptr;
    };

    Map() = default;
    Map(PresentTag) { this->m_present = true; }
    Map(std::initializer_list<std::pair<K, V>> entries) {
        this->m_present = true;
        for (const auto& [key, value] : entries) Add(key, value);
    }

    auto begin() { return Iterator<V>(Data()); }
    auto end() { return Iterator<V>(Data() + this->m_items.size()); }
    auto begin() const { return Iterator<const V>(Data()); }
    auto end() const { return Iterator<const V>(Data() + this->m_items.size()); }

    /// The value of a key that is there; another key throws KeyNotFoundException.
    V& operator[](const K& key) { return const_cast<V&>(std::as_const(*this)[key]); }
    const V& operator[](const K& key) const {
        const V* value = Find(key);
        if (!value) detail::ThrowKeyNotFound();
        return *value;
    }
    V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(const K& key) const {
        const auto found = this->m_items.find(key);
        return found == this->m_items.end() ? nullptr : &found->second;
    }
    V GetOr(const K& key, V otherwise) const {
        const V* value = Find(key);
        return value ? *value : std::move(otherwise);
    }
    bool Contains(const K& key) const { return Find(key) != nullptr; }

    /// Adds a new key; one that is there already throws ArgumentException.
    V& Add(K key, V value) {
        this->m_present = true;
        auto [entry, isNew] = this->m_items.insert({std::move(key), std::move(value)});
        if (!isNew) detail::ThrowRepeatedKey();
        return entry.value();
    }
    /// Adds the key or replaces its value.
    V& Set(K key, V value) {
        this->m_present = true;
        return this->m_items.insert_or_assign(std::move(key), std::move(value)).first.value();
    }
    bool Remove(const K& key) { return this->m_items.erase(key) > 0; }

    /// The entries, one behind the other.
    const std::pair<K, V>* Data() const { return this->m_items.data(); }
};

}  // namespace zarn
