#pragma once
#include <cstddef>
#include <memory>
#include <type_traits>

#include "platform/values/Ref.h"

// The memory behind Array and List. It is written once for all member types, which a table describes, so that
// the hundreds of `List<Ref<T>>` cost next to no code and no time to compile.

namespace zarn::detail {

struct MemberOperations {
    std::size_t Size;
    void (*Construct)(void* members, int count);
    void (*Copy)(void* to, const void* from, int count);
    /// Moves members to free memory and ends the old ones; null where copying the bytes does that.
    void (*Relocate)(void* to, void* from, int count);
    void (*Destroy)(void* members, int count);
};

template <class T>
struct MemberOperationsOf {
    static void Construct(void* members, int count) {
        for (int i = 0; i < count; ++i) ::new (static_cast<T*>(members) + i) T();
    }
    static void Copy(void* to, const void* from, int count) {
        for (int i = 0; i < count; ++i) ::new (static_cast<T*>(to) + i) T(static_cast<const T*>(from)[i]);
    }
    static void Relocate(void* to, void* from, int count) {
        for (int i = 0; i < count; ++i)
            ::new (static_cast<T*>(to) + i) T(std::move(static_cast<T*>(from)[i]));
        Destroy(from, count);
    }
    static void Destroy(void* members, int count) {
        for (int i = 0; i < count; ++i) static_cast<T*>(members)[i].~T();
    }

    static constexpr MemberOperations Table{sizeof(T), Construct, Copy,
                                            std::is_trivially_copyable_v<T> ? nullptr : Relocate, Destroy};
};

/// Every reference is the address of a count, whatever its class.
extern const MemberOperations kReferenceOperations;
template <class T>
struct MemberOperationsOf<Ref<T>> {
    static constexpr const MemberOperations& Table = kReferenceOperations;
};

class SequenceStorage {
 public:
    bool IsPresent() const { return m_present; }
    explicit operator bool() const { return m_present; }
    /// Absent, or without members.
    bool IsEmpty() const { return m_count == 0; }
    int Count() const { return m_count; }
    std::size_t size() const { return m_count; }

 protected:
    SequenceStorage() = default;
    SequenceStorage(const SequenceStorage&) = delete;

    [[noreturn]] void ThrowOutside(int index) const;

    void Swap(SequenceStorage& other) noexcept;
    // Both of these are for a sequence that has no members yet.
    void CopyFrom(const SequenceStorage& other, const MemberOperations& members);
    void Fill(const void* from, int count, const MemberOperations& members);

    void Make(int count, const MemberOperations& members);
    void Reserve(int capacity, const MemberOperations& members);
    /// Makes a gap at the index, in which the caller constructs a member.
    void* Open(int index, const MemberOperations& members);
    /// Ends the member at the index and lets those behind it move up.
    void Close(int index, const MemberOperations& members);
    void Free(const MemberOperations& members) noexcept;

    void* m_members = nullptr;
    int m_count = 0;
    int m_capacity = 0;
    unsigned m_changes = 0;  // counts the times that members came or went
    bool m_present = false;

 private:
    template <class>
    friend class ListIterator;

    std::byte* At(int index, const MemberOperations& members) const;
};

}  // namespace zarn::detail
