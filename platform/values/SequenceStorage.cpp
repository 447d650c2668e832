#include "platform/values/SequenceStorage.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "platform/values/Exception.h"

namespace zarn::detail {

namespace {

constexpr int kFirstCapacity = 4;

struct AnyReference {
    Ref<RefCounted> Value;
};
using ReferenceOperations = MemberOperationsOf<AnyReference>;

/// The two places may overlap.
void Move(std::byte* to, std::byte* from, int count, const MemberOperations& members) {
    if (count == 0) return;
    if (!members.Relocate) return static_cast<void>(std::memmove(to, from, count * members.Size));
    for (int i = 0; i < count; ++i) {
        const std::size_t offset = (to < from ? i : count - 1 - i) * members.Size;
        members.Relocate(to + offset, from + offset, 1);
    }
}

}  // namespace

constinit const MemberOperations kReferenceOperations{sizeof(AnyReference), ReferenceOperations::Construct,
                                                      ReferenceOperations::Copy, nullptr,
                                                      ReferenceOperations::Destroy};

void SequenceStorage::ThrowOutside(int index) const {
    throw IndexOutOfRangeException(fmt::format("The index {} is outside a container of {}", index, m_count));
}

std::byte* SequenceStorage::At(int index, const MemberOperations& members) const {
    return static_cast<std::byte*>(m_members) + index * members.Size;
}

void SequenceStorage::Swap(SequenceStorage& other) noexcept {
    std::swap(m_members, other.m_members);
    std::swap(m_count, other.m_count);
    std::swap(m_capacity, other.m_capacity);
    std::swap(m_present, other.m_present);
    ++m_changes;
    ++other.m_changes;
}

void SequenceStorage::CopyFrom(const SequenceStorage& other, const MemberOperations& members) {
    if (other.m_present) Fill(other.m_members, other.m_count, members);
}

void SequenceStorage::Fill(const void* from, int count, const MemberOperations& members) {
    Reserve(count, members);
    members.Copy(m_members, from, count);
    m_count = count;
    m_present = true;
}

void SequenceStorage::Make(int count, const MemberOperations& members) {
    if (count < 0) ThrowOutside(count);
    ++m_changes;
    members.Destroy(m_members, std::exchange(m_count, 0));
    Reserve(count, members);
    members.Construct(m_members, count);
    m_count = count;
    m_present = true;
}

void SequenceStorage::Reserve(int capacity, const MemberOperations& members) {
    if (capacity <= m_capacity) return;
    auto* const larger = static_cast<std::byte*>(::operator new(capacity * members.Size));
    Move(larger, At(0, members), m_count, members);
    ::operator delete(std::exchange(m_members, larger));
    m_capacity = capacity;
}

void* SequenceStorage::Open(int index, const MemberOperations& members) {
    if (index < 0 || index > m_count) ThrowOutside(index);
    if (m_count == m_capacity) Reserve(std::max(kFirstCapacity, m_capacity * 2), members);
    Move(At(index + 1, members), At(index, members), m_count - index, members);
    ++m_count;
    ++m_changes;
    m_present = true;
    return At(index, members);
}

void SequenceStorage::Close(int index, const MemberOperations& members) {
    members.Destroy(At(index, members), 1);
    --m_count;
    ++m_changes;
    Move(At(index, members), At(index + 1, members), m_count - index, members);
}

void SequenceStorage::Free(const MemberOperations& members) noexcept {
    // A member's end may look at this sequence, or even end it.
    SequenceStorage ending;
    Swap(ending);
    members.Destroy(ending.m_members, ending.m_count);
    ::operator delete(ending.m_members);
}

}  // namespace zarn::detail
