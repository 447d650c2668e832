#pragma once
#include "shared/wire/records/Kind.h"

namespace zarn {

/// A map from small numbers to plain values, for records of which there are thousands and which ask it all
/// the time. Copies share their entries until one of them changes, and two rows of bits answer most questions
/// without a look at those. On the wire it is a plain map; like that it starts absent.
template <class K, class V>
class CompactMap {
 public:
    CompactMap() = default;
    CompactMap(std::initializer_list<std::pair<K, V>> entries) {
        Clear();
        for (const auto& [key, value] : entries) Add(key, value);
    }

    bool IsPresent() const { return m_shared != nullptr; }
    int Count() const { return m_shared ? m_shared->Entries.Count() : 0; }
    /// The entries, one behind the other, in the order in which they came.
    const std::pair<K, V>* Data() const { return m_shared ? m_shared->Entries.Data() : nullptr; }

    bool Contains(K key) const { return HasBit(key) ? (m_keys & Bit(key)) != 0 : Find(key) != nullptr; }
    /// The key's value; 0 for a key that is not there.
    V Get(K key) const { return HasBit(key) && !(m_keysWithValue & Bit(key)) ? V{} : LookUp(key); }

    /// Adds a new key; one that is there already throws ArgumentException.
    void Add(K key, V value) {
        OwnEntries().Add(key, value);
        Note(key, value);
    }
    /// Adds the key or replaces its value.
    void Set(K key, V value) {
        OwnEntries().Set(key, value);
        Note(key, value);
    }
    /// Takes every entry out; the map is present afterwards.
    void Clear() {
        Reset();
        OwnEntries();
    }
    /// Makes the map absent.
    void Reset() { *this = CompactMap(); }

 private:
    struct Shared : RefCounted {
        Map<K, V> Entries{Present};
    };

    static bool HasBit(K key) { return static_cast<unsigned>(key) < 64; }
    static std::uint64_t Bit(K key) { return std::uint64_t{1} << static_cast<unsigned>(key); }

    const V* Find(K key) const { return m_shared ? m_shared->Entries.Find(key) : nullptr; }
    V LookUp(K key) const { return m_shared ? m_shared->Entries.GetOr(key, V{}) : V{}; }

    Map<K, V>& OwnEntries() {
        if (!m_shared) m_shared = New<Shared>();
        if (m_shared->ReferenceCount() > 1) m_shared = New<Shared>(*m_shared);
        return m_shared->Entries;
    }

    void Note(K key, V value) {
        if (!HasBit(key)) return;
        m_keys |= Bit(key);
        m_keysWithValue = value != V{} ? m_keysWithValue | Bit(key) : m_keysWithValue & ~Bit(key);
    }

    std::uint64_t m_keys = 0;
    std::uint64_t m_keysWithValue = 0;
    Ref<Shared> m_shared;
};

namespace detail {

template <class K, class V>
struct KindFor<CompactMap<K, V>> {
    static constexpr Kind Make() {
        Kind kind = KindFor<Map<K, V>>::Make();
        kind.Size = sizeof(CompactMap<K, V>);
        kind.Container = &kMapOperations<CompactMap<K, V>, K, V>;
        return kind;
    }
};

}  // namespace detail
}  // namespace zarn
