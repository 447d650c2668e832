#pragma once
#include <tsl/ordered_map.h>
#include <tsl/ordered_set.h>

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <utility>
#include <vector>

#include "platform/values/Exception.h"
#include "platform/values/SequenceStorage.h"

// The containers of records: Array, List, Set and Map. Each of them can be absent, which is not the same as
// empty, and the wire tells the two apart. One starts absent, is present once it is made or filled, and can
// be looped over and counted in either state. Sets and maps keep the order in which their members came.

namespace zarn {

/// Makes a container that is present and empty: `List<int> ids{Present};`
struct PresentTag {};
inline constexpr PresentTag Present;

namespace detail {

[[noreturn]] void ThrowChangedWhileWalked();
[[noreturn]] void ThrowKeyNotFound();
[[noreturn]] void ThrowRepeatedKey();

/// What Set and Map share.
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

    Items m_items;
    bool m_present = false;
};

/// What Array and List share: members that stand one behind the other.
template <class T>
class Sequence : public SequenceStorage {
 public:
    using value_type = T;

    Sequence(const Sequence& other) : SequenceStorage() { CopyFrom(other, Operations()); }
    Sequence(Sequence&& other) noexcept { Swap(other); }
    Sequence& operator=(Sequence other) noexcept {
        Swap(other);
        return *this;
    }
    ~Sequence() {
        if (m_members) Free(Operations());
    }

    T* data() { return static_cast<T*>(m_members); }
    const T* data() const { return static_cast<const T*>(m_members); }

    T& operator[](int index) {
        if (static_cast<unsigned>(index) >= static_cast<unsigned>(m_count)) ThrowOutside(index);
        return static_cast<T*>(m_members)[index];
    }
    const T& operator[](int index) const {
        if (static_cast<unsigned>(index) >= static_cast<unsigned>(m_count)) ThrowOutside(index);
        return static_cast<const T*>(m_members)[index];
    }

    /// Makes the container present, with that many members at their defaults.
    void Make(int count) { SequenceStorage::Make(count, Operations()); }
    /// Takes every member out; the container is present afterwards.
    void Clear() { Make(0); }
    /// Makes the container absent.
    void Reset() { Free(Operations()); }

    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    /// The place of the first equal member, or -1.
    int IndexOf(const T& item) const {
        for (int index = 0; index < m_count; ++index) {
            if (data()[index] == item) return index;
        }
        return -1;
    }

    friend bool operator==(const Sequence& one, const Sequence& other) {
        return one.m_present == other.m_present && one.m_count == other.m_count &&
               std::equal(one.data(), one.data() + one.m_count, other.data());
    }
    friend bool operator==(const Sequence& sequence, std::nullptr_t) { return !sequence.m_present; }

 protected:
    Sequence() = default;
    Sequence(std::initializer_list<T> items) : Sequence() {
        Fill(items.begin(), static_cast<int>(items.size()), Operations());
    }

    static const MemberOperations& Operations() { return MemberOperationsOf<T>::Table; }
};

/// Walks a list by index, and throws when members have come or gone since the walk began.
template <class T>
class ListIterator {
 public:
    using iterator_concept = std::contiguous_iterator_tag;
    using iterator_category = std::random_access_iterator_tag;
    using value_type = std::remove_const_t<T>;
    using difference_type = std::ptrdiff_t;
    using pointer = T*;
    using reference = T&;

    ListIterator() = default;
    ListIterator(const SequenceStorage& list, int index)
        : m_list(&list), m_index(index), m_changes(list.m_changes) {}

    T& operator*() const {
        if (m_changes != m_list->m_changes) ThrowChangedWhileWalked();
        return static_cast<T*>(m_list->m_members)[m_index];
    }
    T* operator->() const { return static_cast<T*>(m_list->m_members) + m_index; }
    T& operator[](difference_type offset) const { return *(*this + offset); }

    ListIterator& operator++() {
        ++m_index;
        return *this;
    }
    ListIterator& operator--() { return *this += -1; }
    ListIterator operator++(int) { return std::exchange(*this, *this + 1); }
    ListIterator operator--(int) { return std::exchange(*this, *this - 1); }
    ListIterator& operator+=(difference_type offset) {
        m_index += static_cast<int>(offset);
        return *this;
    }
    ListIterator& operator-=(difference_type offset) { return *this += -offset; }
    friend ListIterator operator+(ListIterator place, difference_type offset) { return place += offset; }
    friend ListIterator operator+(difference_type offset, ListIterator place) { return place += offset; }
    friend ListIterator operator-(ListIterator place, difference_type offset) { return place -= offset; }
    difference_type operator-(const ListIterator& other) const { return m_index - other.m_index; }
    bool operator==(const ListIterator& other) const { return m_index == other.m_index; }
    auto operator<=>(const ListIterator& other) const { return m_index <=> other.m_index; }

 private:
    const SequenceStorage* m_list = nullptr;
    int m_index = 0;
    unsigned m_changes = 0;
};

}  // namespace detail

/// A row of members whose number does not change.
template <class T>
class Array : public detail::Sequence<T> {
 public:
    Array() = default;
    Array(PresentTag) { this->m_present = true; }
    explicit Array(int length) { this->Make(length); }
    Array(int length, const T& value) : Array(length) { std::fill(begin(), end(), value); }
    Array(std::initializer_list<T> items) : detail::Sequence<T>(items) {}

    T* begin() { return this->data(); }
    T* end() { return this->data() + this->m_count; }
    const T* begin() const { return this->data(); }
    const T* end() const { return this->data() + this->m_count; }

    int Length() const { return this->m_count; }
};

/// Rows of the same length, each an array of its own.
template <class T>
using Grid = Array<Array<T>>;

/// A row that grows and shrinks. A range loop throws InvalidOperationException when it does so meanwhile:
/// where that is meant, walk it by index.
template <class T>
class List : public detail::Sequence<T> {
 public:
    List() = default;
    List(PresentTag) { this->m_present = true; }
    List(std::initializer_list<T> items) : detail::Sequence<T>(items) {}

    detail::ListIterator<T> begin() { return {*this, 0}; }
    detail::ListIterator<T> end() { return {*this, this->m_count}; }
    detail::ListIterator<const T> begin() const { return {*this, 0}; }
    detail::ListIterator<const T> end() const { return {*this, this->m_count}; }

    T& Add(T item) { return *::new (this->Open(this->m_count, this->Operations())) T(std::move(item)); }
    void Insert(int index, T item) { ::new (this->Open(index, this->Operations())) T(std::move(item)); }
    /// Takes the first equal member out; says whether there was one.
    bool Remove(const T& item) {
        const int index = this->IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        [[maybe_unused]] const T removed = std::move((*this)[index]);  // ends once the list is whole again
        this->Close(index, this->Operations());
    }
    void Reserve(int capacity) { detail::SequenceStorage::Reserve(capacity, this->Operations()); }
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
    /// Takes time in proportion to the entries behind the key, which move up.
    bool Remove(const K& key) { return this->m_items.erase(key) > 0; }
    /// Is quick, but puts the last entry in the key's place: for a map whose order means nothing.
    bool RemoveUnordered(const K& key) { return this->m_items.unordered_erase(key) > 0; }

    /// The entries, one behind the other.
    const std::pair<K, V>* Data() const { return this->m_items.data(); }
};

}  // namespace zarn
